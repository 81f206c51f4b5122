/** An error whose message is written for the user, and shown as it stands. The words of all others go to the log. */
export class UserError extends Error {
  override name = 'UserError';
}
