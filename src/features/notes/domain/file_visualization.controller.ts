import { BaseController, ViewState } from '@/core/domain/base_controller';
import type { Attachment } from '@/models/attachment.model';
import { platform } from '@/platform/platform';
import { miscellaneousRepository } from '@/repositories/miscellaneous.repository';
import { AppConstants } from '@/resources/app_constants';
import * as Utils from '@/utils/utils';

/** What is done with a file. */
export enum FileType {
  pdf = 'pdf',
  image = 'image',
  /** Left among the downloads, for an application that knows tables. */
  csv = 'csv',
  none = 'none',
}

function fileTypeOf(name: string): FileType {
  const extension = name.split('.').at(-1)!.toLowerCase();
  if (extension === 'pdf') return FileType.pdf;
  if (extension === 'csv') return FileType.csv;
  return AppConstants.imageFileExtensions.some((each) => each === extension) ? FileType.image : FileType.none;
}

/** Shows one file of a note or of a chat. */
export class FileVisualizationController extends BaseController {
  readonly fileType: FileType;
  /** The content of a PDF. */
  pdf: Uint8Array | null = null;

  constructor(readonly attachment: Attachment) {
    super();
    this.fileType = fileTypeOf(attachment.name ?? '');
    this.loadFile().catch(Utils.logFailure);
  }

  async loadFile() {
    this.setState(ViewState.busy);
    const isReady = await this.prepare().catch((error: unknown) => {
      void Utils.log(`Error loading ${this.fileType}: ${error}`);
      return false;
    });
    this.setState(isReady ? ViewState.idle : ViewState.error);
  }

  onErrorOpeningFile(error: unknown) {
    void Utils.log(`Error opening pdf: ${error}`);
    this.setState(ViewState.error);
  }

  /** Whether there is something to show. */
  private async prepare(): Promise<boolean> {
    // A picture is loaded by what shows it.
    if (this.fileType !== FileType.pdf && this.fileType !== FileType.csv) return true;
    const { url, name } = this.attachment;
    if (!url) throw new Error('The file has no address');
    const bytes = await miscellaneousRepository.getFile(`/${url}`);
    if (!bytes) return false;
    if (this.fileType === FileType.pdf) this.pdf = bytes;
    else await platform.files.save(new File([new Uint8Array(bytes)], name!, { type: 'text/csv' }));
    return true;
  }
}
