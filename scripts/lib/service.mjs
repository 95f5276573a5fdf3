import { spawn } from 'node:child_process';
import { closeSync, mkdirSync, openSync, readFileSync } from 'node:fs';
import { get } from 'node:http';
import path from 'node:path';
import { root } from './root.mjs';

const folder = path.join(root, '.vondrel-dev', 'service');
const bases = JSON.parse(readFileSync(path.join(root, 'bridge/src/apiBases.json'), 'utf8'));
const port = process.env.VONDREL_SERVICE_PORT || new URL(bases.local).port;

const PATIENCE_MS = 10_000;
const ANSWER_MS = 2000;

/**
 * Gives the application the stand-in of the online service, unless it was told to use another one.
 * The one that runs already is shared; it ends with the last application that is connected.
 */
export async function provideService() {
  const wanted = process.env.VDL_API_ENV || (bases.prod ? 'prod' : 'local');
  if (wanted !== 'local') return;
  const found = await connect();
  if (found === 'foreign') {
    console.error(
      `Another program uses port ${port}, so Vondrel starts without its online service. End that program, or name a free port in VONDREL_SERVICE_PORT, and start again.`,
    );
    return;
  }
  process.env.VDL_API_ENV = 'local';
  // The window comes up meanwhile.
  if (found === 'nobody') void startOwn();
}

async function startOwn() {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const logFile = path.join(folder, 'service.log');
  const log = openSync(logFile, 'w', 0o600);
  const entry = path.join(root, 'dist/service/index.js');
  const child = spawn(process.execPath, [entry, folder, port], {
    // In a group of its own, Ctrl+C does not reach it.
    detached: true,
    windowsHide: true,
    stdio: ['ignore', log, log],
  });
  child.on('error', () => {});
  child.unref();
  closeSync(log);
  const deadline = Date.now() + PATIENCE_MS;
  while (Date.now() < deadline) {
    if ((await connect()) === 'connected') return;
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  process.stderr.write(`The online service did not start; ${logFile} tells why.\n`);
}

/** Stays connected for the life of this process and shows the service's lines. */
function connect() {
  return new Promise((resolve) => {
    const headers = { client: 'PC' };
    const request = get({ host: '127.0.0.1', port, path: '/terminal', headers }, (response) => {
      if (response.headers['x-vondrel-service'] !== 'stand-in') {
        response.destroy();
        resolve('foreign');
        return;
      }
      response.socket.unref();
      // Not through the console, which the application keeps for its log: codes do not belong there.
      response.setEncoding('utf8').on('data', (text) => process.stdout.write(text));
      response.on('error', () => {});
      resolve('connected');
    });
    request.on('error', ({ code }) => {
      resolve(code === 'ECONNREFUSED' || code === 'ECONNRESET' ? 'nobody' : 'foreign');
    });
    // Ours answers at once. Later there is nothing to hear for hours.
    request.setTimeout(ANSWER_MS, () => {
      if (request.res) return;
      resolve('foreign');
      request.destroy();
    });
  });
}
