import { BaseController, ViewState } from '@/core/domain/base_controller';
import type { Attachment } from '@/models/attachment.model';
import { miscellaneousRepository } from '@/repositories/miscellaneous.repository';

/** A file of a chat that is about to go into a note. */
export class ChatAttachmentController extends BaseController {
  constructor(private readonly attachment: Attachment) {
    super();
  }

  /** Null when the server hasn't given it. */
  async download(): Promise<File | null> {
    this.setState(ViewState.busy);
    const bytes = await miscellaneousRepository.getFile(`/${this.attachment.url}`);
    this.setState(bytes ? ViewState.idle : ViewState.error);
    return bytes && new File([new Uint8Array(bytes)], this.attachment.name ?? '');
  }
}
