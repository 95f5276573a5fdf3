import path from 'node:path';
import type { FileFilter } from '../api';
import type { Boxes } from './box';
import { launch, run } from './run';

/**
 * The script is always the same text; what the user sees reaches it through the environment, as
 * JSON, and is never read as code.
 */
async function ask(script: string, values: object): Promise<string | undefined> {
  const whole = `[Console]::OutputEncoding = [Text.Encoding]::UTF8
Add-Type -AssemblyName System.Windows.Forms
[Windows.Forms.Application]::EnableVisualStyles()
$box = $env:VONDREL_BOX | ConvertFrom-Json
${script}`;
  const encoded = Buffer.from(whole, 'utf16le').toString('base64');
  const args = ['-NoProfile', '-NonInteractive', '-STA', '-EncodedCommand', encoded];
  const finished = await run('powershell.exe', args, { VONDREL_BOX: JSON.stringify(values) });
  return finished?.code === 0 ? finished.output : undefined;
}

const MESSAGE = `$form = New-Object Windows.Forms.Form -Property @{ Text = $box.title; TopMost = $true; AutoSize = $true; AutoSizeMode = 'GrowAndShrink'; StartPosition = 'CenterScreen'; FormBorderStyle = 'FixedDialog'; MaximizeBox = $false; MinimizeBox = $false; Padding = 16 }
$rows = New-Object Windows.Forms.FlowLayoutPanel -Property @{ FlowDirection = 'TopDown'; AutoSize = $true; WrapContents = $false }
$rows.Controls.Add((New-Object Windows.Forms.Label -Property @{ Text = $box.text; AutoSize = $true; MaximumSize = '520,0'; UseMnemonic = $false }))
$line = New-Object Windows.Forms.FlowLayoutPanel -Property @{ AutoSize = $true; Margin = '0,16,0,0' }
$script:pressed = -1
for ($i = 0; $i -lt $box.buttons.Count; $i++) {
  $button = New-Object Windows.Forms.Button -Property @{ Text = $box.buttons[$i]; Tag = $i; AutoSize = $true; UseMnemonic = $false }
  $button.Add_Click({ $script:pressed = $this.Tag; $form.Close() })
  $line.Controls.Add($button)
}
$rows.Controls.Add($line)
$form.Controls.Add($rows)
[void]$form.ShowDialog()
$script:pressed`;

const FILE = `$kind = if ($box.save) { 'SaveFileDialog' } else { 'OpenFileDialog' }
$dialog = New-Object "Windows.Forms.$kind" -Property @{ Title = $box.title; Filter = $box.filter; FileName = $box.name; InitialDirectory = $box.folder }
if ($dialog.ShowDialog((New-Object Windows.Forms.Form -Property @{ TopMost = $true })) -eq 'OK') { $dialog.FileName }`;

async function chooseFile(save: boolean, title: string, start = '', filters: FileFilter[] = []) {
  const filter = filters
    .map(({ name, extensions }) => `${name}|${extensions.map((ending) => `*.${ending}`).join(';')}`)
    .join('|');
  const folder = path.isAbsolute(start) ? path.dirname(start) : '';
  return (
    (await ask(FILE, { save, title, filter, folder, name: path.basename(start) })) || undefined
  );
}

export const windowsBoxes: Boxes = {
  async error(title, text) {
    await ask(MESSAGE, { title, text, buttons: ['确定'] });
  },
  async message({ title, message, detail, buttons = ['确定'], cancelId }) {
    const text = detail ? `${message}\n\n${detail}` : message;
    const pressed = Number((await ask(MESSAGE, { title, text, buttons })) ?? -1);
    return pressed < 0 ? (cancelId ?? buttons.length - 1) : pressed;
  },
  openFile: ({ title, defaultPath, filters }) => chooseFile(false, title, defaultPath, filters),
  saveFile: ({ title, defaultPath, filters }) => chooseFile(true, title, defaultPath, filters),
  openOutside: (url) => launch('rundll32.exe', ['url.dll,FileProtocolHandler', url]),
};
