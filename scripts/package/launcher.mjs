import { execFileSync } from 'node:child_process';
import { chmodSync, mkdirSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { macIcon, windowsIcon } from './icons.mjs';

/** The folder of the application's files. In a macOS bundle it is `Contents/Resources`. */
export function contentsOf(folder) {
  return process.platform === 'darwin' ? path.join(folder, 'Contents', 'Resources') : folder;
}

/** Writes the program that users start. It only runs `launch.js`, which chooses the version. */
export async function writeLauncher(folder, { name, version }) {
  if (process.platform === 'win32') await writeForWindows(folder, name);
  else if (process.platform === 'darwin') await writeForMac(folder, name, version);
  else writeScript(path.join(folder, name), LINUX);
}

const LINUX = `#!/bin/sh
here=$(dirname "$(readlink -f "$0")")
exec "$here/runtime/node" "$here/dist/main/launch.js"
`;

// This script must end at once: macOS then runs it again at the next click, which brings the window
// to the front.
const MAC = `#!/bin/sh
# A process group of its own: the system may end the group of a program that has ended.
set -m
here=$(cd "$(dirname "$0")/../Resources" && pwd)
"$here/runtime/node" "$here/dist/main/launch.js" &
`;

/**
 * macOS can't see which processor a script needs, and without this it would ask for its translator.
 */
const MAC_PROCESSORS = { arm64: 'arm64', x64: 'x86_64' };

function writeScript(file, text) {
  writeFileSync(file, text);
  chmodSync(file, 0o755);
}

async function writeForMac(folder, name, version) {
  const programs = path.join(folder, 'Contents', 'MacOS');
  mkdirSync(programs, { recursive: true });
  writeScript(path.join(programs, name), MAC);
  const facts = {
    CFBundleName: name,
    CFBundleExecutable: name,
    CFBundleIconFile: name,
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
  <key>LSArchitecturePriority</key><array><string>${MAC_PROCESSORS[process.arch]}</string></array>
  <key>LSRequiresNativeExecution</key><true/>
</dict></plist>
`;
  writeFileSync(path.join(folder, 'Contents', 'Info.plist'), text);
  writeFileSync(path.join(contentsOf(folder), `${name}.icns`), await macIcon());
}

/**
 * Compiles the launcher, because a script would open a console window. Every Windows has this
 * compiler.
 */
async function writeForWindows(folder, name) {
  const compiler = path.join(
    process.env.SystemRoot ?? 'C:\\Windows',
    'Microsoft.NET\\Framework\\v4.0.30319\\csc.exe',
  );
  const sources = ['Launcher.cs', 'Boxes.cs'].map((file) => path.join(import.meta.dirname, file));
  const target = path.join(folder, `${name}.exe`);
  const icon = path.join(folder, `${name}.ico`);
  writeFileSync(icon, await windowsIcon());
  const options = ['/nologo', '/codepage:65001', '/target:winexe', `/win32icon:${icon}`];
  execFileSync(compiler, [...options, `/out:${target}`, ...sources]);
  rmSync(icon);
}
