/** What a note is about, as the server's notes say it. Requests send the position instead, counted from one. */
export enum NoteCategory {
  other = 'OTHER',
  health = 'HEALTH',
  social = 'SOCIAL',
  report = 'REPORT',
}
