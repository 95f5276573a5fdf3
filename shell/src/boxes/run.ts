import { spawn } from 'node:child_process';

export interface Finished {
  code: number;
  output: string;
}

/**
 * Runs a program that shows a box, without a command shell. Resolves to undefined if it is not
 * installed.
 */
export function run(
  command: string,
  args: string[],
  env: Record<string, string> = {},
): Promise<Finished | undefined> {
  return new Promise((resolve, reject) => {
    // Without `windowsHide`, which would hide the box along with the console.
    const child = spawn(command, args, {
      stdio: ['ignore', 'pipe', 'ignore'],
      env: { ...process.env, ...env },
    });
    // Closes the box when the application ends.
    const end = () => child.kill();
    process.once('exit', end);
    let output = '';
    child.stdout.setEncoding('utf8').on('data', (text: string) => (output += text));
    child.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'ENOENT' ? resolve(undefined) : reject(error),
    );
    child.once('close', (code) => {
      process.off('exit', end);
      resolve({ code: code ?? 1, output: output.replace(/\r?\n$/, '') });
    });
  });
}

/** A program that can't do its work has ended with an error by then. */
const GIVEN_UP_MS = 2000;

/** Starts a program that may outlive the application. Resolves to false if it can't do its work. */
export function launch(command: string, args: string[]): Promise<boolean> {
  return new Promise((resolve) => {
    const child = spawn(command, args, { stdio: 'ignore', detached: true });
    const timer = setTimeout(() => resolve(true), GIVEN_UP_MS);
    timer.unref();
    const end = (isDone: boolean) => {
      clearTimeout(timer);
      resolve(isDone);
    };
    child.once('exit', (code) => end(code === 0));
    child.once('error', () => end(false));
    child.unref();
  });
}
