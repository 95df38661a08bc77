// Hides and shows the windows of one process through the operating system. Minimised windows stay in the
// task bar; hidden ones are gone for the user, while DevTools and the page's socket go on working.
import type { CommandRunner } from '../core/chay-lenh.ts';

const SW_HIDE = 0;
const SW_RESTORE = 9;

/** The window script looks for windows for 5 s, and PowerShell itself is slow to start. */
const SCRIPT_LIMIT_MS = 20_000;

/**
 * Walks all top-level windows: the process's main window handle is zero once its window is hidden. The
 * class and title filters are pointers, since PowerShell passes a missing text as an empty one, which
 * matches no window. Input-method windows of the same process have titles too, hence the class.
 */
function windowsVisibilityScript(pid: number, visible: boolean): string {
  const act = visible
    ? `foreach ($w in $found) { [void][Vzl.Win]::MoveWindow($w, 60, 60, 1280, 800, $true); [void][Vzl.Win]::ShowWindow($w, ${SW_RESTORE}) }
[void][Vzl.Win]::SetForegroundWindow($found[0])`
    : `foreach ($w in $found) { [void][Vzl.Win]::ShowWindow($w, ${SW_HIDE}) }`;
  return `
Add-Type -Namespace Vzl -Name Win -MemberDefinition @'
[DllImport("user32.dll")] public static extern IntPtr FindWindowEx(IntPtr parent, IntPtr after, IntPtr cls, IntPtr title);
[DllImport("user32.dll")] public static extern uint GetWindowThreadProcessId(IntPtr w, out uint pid);
[DllImport("user32.dll", CharSet = CharSet.Unicode)] public static extern int GetClassName(IntPtr w, System.Text.StringBuilder text, int size);
[DllImport("user32.dll")] public static extern int GetWindowTextLength(IntPtr w);
[DllImport("user32.dll")] public static extern bool ShowWindow(IntPtr w, int command);
[DllImport("user32.dll")] public static extern bool MoveWindow(IntPtr w, int x, int y, int width, int height, bool repaint);
[DllImport("user32.dll")] public static extern bool SetForegroundWindow(IntPtr w);
'@
$found = @()
for ($pass = 0; $pass -lt 20 -and $found.Count -eq 0; $pass++) {
  if ($pass -gt 0) { Start-Sleep -Milliseconds 250 }
  $w = [IntPtr]::Zero
  while (($w = [Vzl.Win]::FindWindowEx([IntPtr]::Zero, $w, [IntPtr]::Zero, [IntPtr]::Zero)) -ne [IntPtr]::Zero) {
    $owner = [uint32]0
    [void][Vzl.Win]::GetWindowThreadProcessId($w, [ref]$owner)
    if ($owner -ne ${pid}) { continue }
    $class = New-Object System.Text.StringBuilder 128
    [void][Vzl.Win]::GetClassName($w, $class, 128)
    if ($class.ToString() -eq 'Chrome_WidgetWin_1' -and [Vzl.Win]::GetWindowTextLength($w) -gt 0) { $found += $w }
  }
}
if ($found.Count -eq 0) { exit 1 }
${act}
`.trim();
}

export class AppWindows {
  private readonly platform: NodeJS.Platform;
  private readonly run: CommandRunner;

  constructor(platform: NodeJS.Platform, run: CommandRunner) {
    this.platform = platform;
    this.run = run;
  }

  /** False where the system cannot do it, refuses it (macOS without the permission) or finds no window. */
  async setAppVisible(pid: number | null, visible: boolean): Promise<boolean> {
    if (!pid) return false;
    if (this.platform === 'win32') return this.runPowerShell(windowsVisibilityScript(pid, visible));
    if (this.platform === 'darwin') return this.setOnMac(pid, 'visible', visible);
    return false;
  }

  /** Shows the windows and, on macOS, brings them to the front, which Windows does in the same script. */
  async reveal(pid: number | null): Promise<boolean> {
    const shown = await this.setAppVisible(pid, true);
    return this.platform === 'darwin' && pid ? this.setOnMac(pid, 'frontmost', true) : shown;
  }

  private setOnMac(pid: number, property: string, value: boolean): Promise<boolean> {
    return this.runOsascript(
      `tell application "System Events" to set ${property} of (first process whose unix id is ${pid}) to ${value}`,
    );
  }

  private async runPowerShell(script: string): Promise<boolean> {
    const args = ['-NoProfile', '-NonInteractive', '-Command', script];
    return (await this.run('powershell', args, SCRIPT_LIMIT_MS)) !== null;
  }

  private async runOsascript(script: string): Promise<boolean> {
    return (await this.run('osascript', ['-e', script], SCRIPT_LIMIT_MS)) !== null;
  }
}
