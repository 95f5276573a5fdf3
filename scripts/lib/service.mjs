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
 * Makes the application use the stand-in for the online service, unless VDL_API_ENV or the build
 * names another one. A stand-in that is already running is shared. It ends with the last
 * application that is connected.
 */
export async function provideService() {
  const wanted = process.env.VDL_API_ENV || (bases.prod ? 'prod' : 'local');
  if (wanted !== 'local') return;
  const found = await connect();
  if (found === 'foreign') {
    console.error(
      `Another program uses port ${port}, so Vondrel starts without its online service. End that program, or set VONDREL_SERVICE_PORT to a free port, and start again.`,
    );
    return;
  }
  process.env.VDL_API_ENV = 'local';
  // Not awaited, so that the window opens meanwhile.
  if (found === 'nobody') void startOwn();
}

async function startOwn() {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const logFile = path.join(folder, 'service.log');
  const log = openSync(logFile, 'w', 0o600);
  const entry = path.join(root, 'dist/service/index.js');
  const child = spawn(process.execPath, [entry, folder, port], {
    // Ctrl+C in the terminal does not reach a detached process.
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
  process.stderr.write(`The online service did not start. The reason is in ${logFile}\n`);
}

/**
 * Connects to the service for the life of this process and prints the lines that it sends. Resolves
 * to `nobody` if the port is free, and to `foreign` if another program uses it.
 */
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
      // Not with `console.log`, which also writes to the application's log: SMS codes must not get
      // there.
      response.setEncoding('utf8').on('data', (text) => process.stdout.write(text));
      response.on('error', () => {});
      resolve('connected');
    });
    request.on('error', ({ code }) => {
      resolve(code === 'ECONNREFUSED' || code === 'ECONNRESET' ? 'nobody' : 'foreign');
    });
    // Our service answers at once. After that it may send nothing for hours, which is no timeout.
    request.setTimeout(ANSWER_MS, () => {
      if (request.res) return;
      resolve('foreign');
      request.destroy();
    });
  });
}
