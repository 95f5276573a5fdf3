import { execFileSync } from 'node:child_process';
import { chmodSync, mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';

/** Where the application lies in its folder: macOS wants it deeper. */
export function contentsOf(folder) {
  return process.platform === 'darwin' ? path.join(folder, 'Contents', 'Resources') : folder;
}

/** What users start. It only hands over to the runtime, which chooses the version. */
export function writeLauncher(folder, { name, version }) {
  if (process.platform === 'win32') writeForWindows(folder, name);
  else if (process.platform === 'darwin') writeForMac(folder, name, version);
  else writeScript(path.join(folder, name), LINUX);
}

const LINUX = `#!/bin/sh
here=$(dirname "$(readlink -f "$0")")
exec "$here/runtime/node" "$here/dist/main/launch.js"
`;

// A script that ends lets the next click start it anew, which brings the window to the front.
const MAC = `#!/bin/sh
here=$(cd "$(dirname "$0")/../Resources" && pwd)
"$here/runtime/node" "$here/dist/main/launch.js" &
`;

function writeScript(file, text) {
  writeFileSync(file, text);
  chmodSync(file, 0o755);
}

function writeForMac(folder, name, version) {
  const programs = path.join(folder, 'Contents', 'MacOS');
  mkdirSync(programs, { recursive: true });
  writeScript(path.join(programs, name), MAC);
  const facts = {
    CFBundleName: name,
    CFBundleExecutable: name,
    CFBundleIdentifier: `example.${name.toLowerCase()}`,
    CFBundlePackageType: 'APPL',
    CFBundleShortVersionString: version,
    CFBundleVersion: version,
  };
  const lines = Object.entries(facts).map(
    ([key, value]) => `  <key>${key}</key><string>${value}</string>`,
  );
  const text = `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0"><dict>
${lines.join('\n')}
  <key>LSUIElement</key><true/>
</dict></plist>
`;
  writeFileSync(path.join(folder, 'Contents', 'Info.plist'), text);
}

/** Every Windows has the compiler that makes a program without a console window of it. */
function writeForWindows(folder, name) {
  const compiler = path.join(
    process.env.SystemRoot ?? 'C:\\Windows',
    'Microsoft.NET\\Framework\\v4.0.30319\\csc.exe',
  );
  const source = path.join(import.meta.dirname, 'Launcher.cs');
  const target = path.join(folder, `${name}.exe`);
  execFileSync(compiler, ['/nologo', '/target:winexe', `/out:${target}`, source]);
}
