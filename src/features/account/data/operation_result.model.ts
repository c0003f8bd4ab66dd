import { flag, optional, record, text } from '@/models/record';

/** Whether the server has done what was asked. */
export class OperationResult extends record({ success: optional(flag), message: optional(text) }) {}
