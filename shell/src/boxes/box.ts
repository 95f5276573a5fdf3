import type { FileBoxOptions, MessageBoxOptions } from '../api';

type Unattached<T> = Omit<T, 'window'>;

/** The system's message boxes and file dialogs, or a replacement for them. */
export interface Boxes {
  error(title: string, text: string): Promise<void>;
  message(options: Unattached<MessageBoxOptions>): Promise<number>;
  openFile(options: Unattached<FileBoxOptions>): Promise<string | undefined>;
  saveFile(options: Unattached<FileBoxOptions>): Promise<string | undefined>;
  openOutside(url: string): Promise<boolean>;
  /**
   * Opens an address that reached our browser in the user's own instance of it. Only needed on
   * macOS, which takes both for one program.
   */
  passOn?(browser: string, address: string): Promise<boolean>;
}
