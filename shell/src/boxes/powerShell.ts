import { run } from './run';
import type { Finished } from './run';

/** The programs that show a box and print its result. */
export interface WindowsPrograms {
  /** Prints the number of the pressed button, or -1. */
  message(title: string, text: string, buttons: string[]): Promise<Finished | undefined>;
  /** Prints the chosen file, or nothing. */
  file(
    kind: 'open' | 'save',
    title: string,
    filter: string,
    folder: string,
    name: string,
  ): Promise<Finished | undefined>;
}

/**
 * The script text never changes. What the user sees is passed as JSON in an environment variable
 * and is never run as code.
 */
function ask(script: string, values: object) {
  const whole = `[Console]::OutputEncoding = [Text.Encoding]::UTF8
Add-Type -AssemblyName System.Windows.Forms
[Windows.Forms.Application]::EnableVisualStyles()
$box = $env:VONDREL_BOX | ConvertFrom-Json
${script}`;
  const encoded = Buffer.from(whole, 'utf16le').toString('base64');
  const args = ['-NoProfile', '-NonInteractive', '-STA', '-EncodedCommand', encoded];
  return run('powershell.exe', args, { VONDREL_BOX: JSON.stringify(values) });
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

/** Every Windows has PowerShell, but some virus scanners distrust it. */
export const powerShell: WindowsPrograms = {
  message: (title, text, buttons) => ask(MESSAGE, { title, text, buttons }),
  file: (kind, title, filter, folder, name) =>
    ask(FILE, { save: kind === 'save', title, filter, folder, name }),
};
