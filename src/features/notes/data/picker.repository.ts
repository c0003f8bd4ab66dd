import { register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import type { ImageSource } from '@/platform/files/files';
import { platform } from '@/platform/platform';
import { PickerErrorModel } from './picker_error.model';

/** What notes and chats take besides photos. */
const extensions = ['pdf', 'csv'];

/** Asks the person for something to attach. */
abstract class PickerRepository extends BaseRepository {
  /** Null when they choose nothing. A refused permission is thrown as such, without an entry in the log. */
  protected async pick(method: string, work: () => Promise<File | null>): Promise<File | null> {
    try {
      return await work();
    } catch (error) {
      const known = PickerErrorModel.fromException(error);
      if (!known.equals(PickerErrorModel.unknown)) throw known;
      this.printError(error, method, error instanceof Error ? error.stack : undefined);
      throw error;
    }
  }
}

export class FilePickerRepository extends PickerRepository {
  pickFiles() {
    return this.pick('pickFiles', () => platform.files.pickFile(extensions));
  }
}

export class ImagePickerRepository extends PickerRepository {
  pickImages(source: ImageSource) {
    return this.pick('pickImages', () => platform.files.pickImage(source));
  }
}

register(FilePickerRepository, () => new FilePickerRepository());
register(ImagePickerRepository, () => new ImagePickerRepository());
