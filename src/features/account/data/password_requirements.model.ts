import { flag, integer, optional, record, text } from '@/models/record';

/** The server's rules for passwords, and after a change its result. */
export class PasswordRequirementsResponse extends record({
  /** The user has to change the password. */
  passwordChange: optional(flag),
  enforceStrongPassword: optional(flag),
  requiredMinimumCharsStrongPass: optional(integer),
  success: optional(flag),
  message: optional(text),
}) {}
