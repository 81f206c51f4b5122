import { failureText } from '../core/failureText';
import { logger } from '../core/Log';
import { UserError } from '../core/UserError';
import { alert } from '../platform/ui/messageBox';

/** Tells the user what went wrong; the details go to the log. */
export async function showFailure(error: unknown): Promise<void> {
  if (!(error instanceof UserError) || error.cause) {
    console.error(error);
    logger.error('The user was told of a failure', error);
  }
  await alert('שגיאה', failureText(error));
}
