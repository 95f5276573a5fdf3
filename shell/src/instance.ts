import { createHash } from 'node:crypto';
import { closeSync, lstatSync, mkdirSync, openSync, readdirSync, rmSync, statSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import type { Server } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';

/** In bytes. The system cuts off longer socket paths. */
const LONGEST_SOCKET = 100;
const STALE_MS = 5000;
const ANSWER_MS = 3000;

function socketOf(userDataDir: string): string {
  const hash = createHash('sha256').update(userDataDir).digest('hex').slice(0, 24);
  if (process.platform === 'win32') return `\\\\.\\pipe\\vondrel-${hash}`;
  const inside = path.join(userDataDir, 'instance');
  if (Buffer.byteLength(inside) <= LONGEST_SOCKET) return inside;
  return path.join(privateFolder(), hash);
}

/**
 * A folder for sockets whose own path is too long. Every user of the computer can create files
 * beside it, so its usual name may belong to somebody else.
 */
function privateFolder(): string {
  const usual = path.join(tmpdir(), `vondrel-${process.getuid?.()}`);
  // A folder with another name stays in use when the usual name is free again, because an instance
  // may be running there.
  const ours = readdirSync(tmpdir())
    .map((name) => path.join(tmpdir(), name))
    .filter((folder) => `${folder}-`.startsWith(`${usual}-`) && isPrivate(folder))
    .sort()
    .at(-1);
  if (ours) return ours;
  for (let number = 0; ; number++) {
    const folder = number === 0 ? usual : `${usual}-${number}`;
    try {
      mkdirSync(folder, { mode: 0o700 });
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
    }
    if (isPrivate(folder)) return folder;
  }
}

/** Whether only this user can put files into the folder. */
function isPrivate(folder: string): boolean {
  const found = lstatSync(folder, { throwIfNoEntry: false });
  return (
    found !== undefined &&
    found.isDirectory() &&
    found.uid === process.getuid?.() &&
    (found.mode & 0o022) === 0
  );
}

/**
 * Makes this process the only instance for a user-data folder. Resolves to a server; closing it
 * lets another instance start. If an instance is already running, that one is told about this
 * second start, and the result is undefined.
 */
export async function becomeOnlyInstance(
  userDataDir: string,
  onSecondStart: () => void,
): Promise<Server | undefined> {
  // Other users of this computer must not read the folder.
  mkdirSync(userDataDir, { recursive: true, mode: 0o700 });
  const socket = socketOf(userDataDir);
  const deadline = Date.now() + 2 * STALE_MS;
  while (Date.now() < deadline) {
    const instance = await listen(socket, onSecondStart);
    if (instance) return instance;
    if (await wakeOther(socket)) return undefined;
    // There is no answer, so a crashed instance has left the socket behind. Only one start at a
    // time may remove it.
    const cleared = await clearStale(socket);
    if (!cleared) await new Promise((resolve) => setTimeout(resolve, 50));
  }
  throw new Error(`${socket} 被占用，而占用它的程序没有应答`);
}

/** Brings the running instance for this folder to the front. Resolves to false if there is none. */
export const wakeInstance = (userDataDir: string): Promise<boolean> =>
  wakeOther(socketOf(userDataDir));

function listen(socket: string, onSecondStart: () => void): Promise<Server | undefined> {
  return new Promise((resolve, reject) => {
    const server = createServer((other) => {
      other.on('error', () => {});
      other.end('here');
      onSecondStart();
    });
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE'
        ? resolve(undefined)
        : // Errors of sockets don't name the file.
          reject(Object.assign(error, { path: socket })),
    );
    server.listen(socket, () => {
      resolve(server.unref());
    });
  });
}

function wakeOther(socket: string): Promise<boolean> {
  return new Promise((resolve) => {
    const other = connect(socket);
    // An instance that hangs is still running, and its data must not be opened a second time.
    other.setTimeout(ANSWER_MS, () => {
      other.destroy();
      resolve(true);
    });
    other.once('data', () => {
      other.destroy();
      resolve(true);
    });
    other.once('error', () => resolve(false));
    other.once('close', () => resolve(false));
  });
}

async function clearStale(socket: string): Promise<boolean> {
  // On Windows a named pipe disappears together with its process.
  if (process.platform === 'win32') return false;
  const claim = `${socket}.claim`;
  try {
    closeSync(openSync(claim, 'wx'));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
    const age = Date.now() - (statSync(claim, { throwIfNoEntry: false })?.mtimeMs ?? Date.now());
    if (age > STALE_MS) rmSync(claim, { force: true });
    return false;
  }
  try {
    // Another start may have removed the old socket and be listening by now.
    if (!(await wakeOther(socket))) rmSync(socket, { force: true });
    return true;
  } finally {
    rmSync(claim, { force: true });
  }
}
