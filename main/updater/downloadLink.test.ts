import { expect, test } from 'vitest';
import { pickManualDownloadUrl } from './downloadLink';

const BASE = 'https://files.example/desktop';
const RELEASE = ['app.exe.blockmap', 'app-1.10.0.exe', 'app-1.10.0.zip'];

test.each<[NodeJS.Platform, string[], string | undefined]>([
  ['win32', RELEASE, `${BASE}/app-1.10.0.exe`],
  ['darwin', RELEASE, `${BASE}/app-1.10.0.zip`],
  ['darwin', ['app.exe.blockmap'], `${BASE}/app.exe.blockmap`],
  ['linux', [' ', 'HTTPS://other.example/App.ZIP'], 'HTTPS://other.example/App.ZIP'],
  ['linux', [' '], undefined],
])('on %s a user installs from %j: %s', (platform, urls, link) => {
  const files = urls.map((url) => ({ url }));
  expect(pickManualDownloadUrl(files, BASE, platform)).toBe(link);
});
