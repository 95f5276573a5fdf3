import { spawn } from 'node:child_process';
import type { ChildProcess } from 'node:child_process';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { API_BASES } from '@vondrel/bridge';
import { afterEach, describe, expect, test } from 'vitest';

/** Does what `npm start` does before it opens the application, and then only waits. */
const START = `
  import { provideService } from './scripts/lib/service.mjs';
  await provideService();
  console.log('environment ' + process.env.VDL_API_ENV);
  setInterval(() => {}, 1000);`;

const started: ChildProcess[] = [];
afterEach(() => started.splice(0).forEach((child) => child.kill('SIGKILL')));

function start(port: number) {
  const env = { ...process.env, VONDREL_SERVICE_PORT: String(port), VDL_API_ENV: '' };
  const child = spawn(process.execPath, ['--input-type=module', '-e', START], { env });
  started.push(child);
  let output = '';
  for (const stream of [child.stdout, child.stderr])
    stream.setEncoding('utf8').on('data', (text: string) => (output += text));
  return { kill: () => child.kill('SIGKILL'), output: () => output };
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  const { port } = server.address() as AddressInfo;
  await new Promise((resolve) => server.close(resolve));
  return port;
}

const askForCode = (port: number) =>
  fetch(`http://127.0.0.1:${port}/user/loginOrRegister/sendVcode`, {
    method: 'POST',
    headers: { client: 'PC' },
    body: JSON.stringify({ mobile: '13800138000' }),
  }).then(
    () => 'answered',
    () => 'gone',
  );

// Once the service has an address, none is started here.
describe.skipIf(API_BASES.prod)('without an online service', () => {
  test('applications share one service, which ends when the last of them is killed', async () => {
    const port = await freePort();
    const code = /^13800138000 的短信验证码：\d{6}/m;
    const first = start(port);
    // The first application connects a moment after the service is up, so ask until it has.
    const firstHears = () => askForCode(port).then(first.output);
    await expect.poll(firstHears).toMatch(code);
    const second = start(port);
    await expect.poll(second.output).toBe('environment local\n');
    await askForCode(port);
    await expect.poll(second.output).toMatch(code);
    first.kill();
    expect(await askForCode(port)).toBe('answered');
    second.kill();
    await expect.poll(() => askForCode(port)).toBe('gone');
  });

  test('if another program uses the port, the application starts without the service', async () => {
    const other = createServer((_request, response) => response.end('something else'));
    await new Promise<void>((resolve) => other.listen(0, '127.0.0.1', resolve));
    const { port } = other.address() as AddressInfo;
    const { output } = start(port);
    await expect.poll(output).toContain('environment \n');
    expect(output()).toContain(`Another program uses port ${port}`);
    other.close();
  });
});
