import { spawn } from 'node:child_process';
import { root } from './root.mjs';

/**
 * On Windows npm is a script, which only a command shell can run. All arguments are our own, so
 * none needs quoting.
 */
const start = (command, args, options) =>
  process.platform === 'win32'
    ? spawn([command, ...args].join(' '), { ...options, shell: true })
    : spawn(command, args, options);

/** Runs a program, shows its output and resolves to its exit code. */
export function run(command, args) {
  return new Promise((resolve, reject) => {
    const child = start(command, args, { cwd: root, stdio: 'inherit' });
    child.once('error', reject);
    child.once('close', (code) => resolve(code ?? 1));
  });
}

/** Runs a program and resolves to its exit code and output. */
export function collect(command, args, env = {}) {
  return new Promise((resolve) => {
    const child = start(command, args, { cwd: root, env: { ...process.env, ...env } });
    let output = '';
    for (const stream of [child.stdout, child.stderr])
      stream.setEncoding('utf8').on('data', (text) => (output += text));
    child.once('error', (error) => resolve({ code: 1, output: error.message }));
    child.once('close', (code) => resolve({ code: code ?? 1, output }));
  });
}
