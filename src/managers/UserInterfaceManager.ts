/*
 * Provides a shared manager that adds nothing to Manager itself.
 */
import { Manager } from './Manager';

export class UserInterfaceManager extends Manager {}

export const userInterfaceManager = new UserInterfaceManager();
