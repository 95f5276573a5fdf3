using System;
using System.Diagnostics;
using System.IO;

// Starts the application without a console window. With an argument it stays until that ends.
static class Launcher
{
    static int Main(string[] args)
    {
        string folder = AppDomain.CurrentDomain.BaseDirectory;
        var start = new ProcessStartInfo(Path.Combine(folder, "runtime", "node.exe"));
        start.Arguments = "\"" + Path.Combine(folder, "dist", "main", "launch.js") + "\"";
        start.UseShellExecute = false;
        start.CreateNoWindow = true;
        using (Process application = Process.Start(start))
        {
            if (args.Length == 0) return 0;
            application.WaitForExit();
            return application.ExitCode;
        }
    }
}
