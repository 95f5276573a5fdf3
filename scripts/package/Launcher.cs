using System;
using System.ComponentModel;
using System.Diagnostics;
using System.IO;

// Starts the application without a console window. With an argument it waits until the application
// ends.
static class Launcher
{
    [STAThread]
    static int Main(string[] args)
    {
        if (args.Length > 0 && args[0] == "--box") return Boxes.Answer(args);
        try
        {
            return Start(args);
        }
        catch (Win32Exception failure)
        {
            // With an argument, an older version waits for this one and takes over if it fails.
            if (args.Length == 0) Tell("Vondrel 没有能启动：" + failure.Message);
            return 1;
        }
    }

    static int Start(string[] args)
    {
        string folder = AppDomain.CurrentDomain.BaseDirectory;
        string runtime = Path.Combine(folder, "runtime", "node.exe");
        if (!File.Exists(runtime))
        {
            // When started inside an opened archive, Windows extracts only this file.
            if (args.Length == 0) Tell("请先解压整个压缩包，再运行解压后文件夹里的 Vondrel。");
            return 1;
        }
        var start = new ProcessStartInfo(runtime);
        string entry = Path.Combine(folder, "dist", "main", "launch.js");
        start.Arguments = "\"" + entry + "\" " + string.Join(" ", args);
        start.UseShellExecute = false;
        start.CreateNoWindow = true;
        using (Process application = Process.Start(start))
        {
            if (args.Length == 0) return 0;
            application.WaitForExit();
            return application.ExitCode;
        }
    }

    static void Tell(string text)
    {
        Boxes.Message("Vondrel", text, "确定");
    }
}
