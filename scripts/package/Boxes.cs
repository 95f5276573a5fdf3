/*
 * Shows one message box or file dialog and hands back the answer, which `Answer` writes to
 * standard output for the calling process. `Launcher` passes its arguments here if the first is
 * `--box`, and calls `Message` directly for its own errors. Both kinds of box begin with
 * `InFront`, which has to run before other windows are made: it sets the DPI awareness on which
 * the sizes depend and returns the owner that brings the box to the front. File dialogs need the
 * single-threaded apartment that `Launcher.Main` declares.
 */
using System;
using System.Drawing;
using System.IO;
using System.Linq;
using System.Runtime.InteropServices;
using System.Text;
using System.Windows.Forms;

// Shows message boxes and file dialogs for the application, which has no windows of its own.
static class Boxes
{
    // "--box message TITLE TEXT BUTTON…" prints the number of the pressed button, -1 for none;
    // "--box open|save TITLE FILTER FOLDER NAME" prints the chosen file, or nothing.
    public static int Answer(string[] args)
    {
        // `args[0]` is `--box` itself. Any kind but `message` needs all six arguments, and any but
        // `save` opens a file.
        string answer = args[1] == "message"
            ? Message(args[2], args[3], args.Skip(4).ToArray()).ToString()
            : ChooseFile(args[1] == "save", args[2], args[3], args[4], args[5]);
        // Written as UTF-8 bytes without a byte order mark, so that the console's code page cannot
        // garble a file name.
        byte[] bytes = new UTF8Encoding(false).GetBytes(answer);
        using (Stream output = Console.OpenStandardOutput()) output.Write(bytes, 0, bytes.Length);
        return 0;
    }

    /// <summary>
    /// Returns the index of the pressed button, counted from 0. At least one button is required,
    /// because the height of the box is taken from `row[0]`.
    /// </summary>
    public static int Message(string title, string text, params string[] buttons)
    {
        // Stays -1 if the box is closed with Escape or its close button, since only a click on a
        // button changes it.
        int pressed = -1;
        using (Form owner = InFront())
        using (var form = new Form())
        {
            // 1 at 96 DPI; at 144 DPI it is 1.5, which makes the gap 24 pixels.
            float scale = ScaleOf(form);
            int gap = (int)(16 * scale);
            form.Text = title;
            form.Font = SystemFonts.MessageBoxFont;
            form.FormBorderStyle = FormBorderStyle.FixedDialog;
            form.MaximizeBox = form.MinimizeBox = form.ShowIcon = form.ShowInTaskbar = false;
            form.StartPosition = FormStartPosition.CenterScreen;
            // Lets the form see Escape although a button has the focus.
            form.KeyPreview = true;
            form.KeyDown += (sender, key) => { if (key.KeyCode == Keys.Escape) form.Close(); };

            var label = new Label();
            label.Text = text;
            // Otherwise an `&` in the text would vanish and underline the next character.
            label.UseMnemonic = false;
            form.Controls.Add(label);
            // Wraps at 440 scaled pixels; the height 0 sets no limit. Measured after the label has
            // joined the form, whose font it inherits.
            label.Size = label.GetPreferredSize(new Size((int)(440 * scale), 0));
            label.Location = new Point(gap, gap);

            var row = buttons.Select((name, index) =>
            {
                var button = new Button();
                button.Text = name;
                button.UseMnemonic = false;
                button.Click += (sender, click) => { pressed = index; form.Close(); };
                form.Controls.Add(button);
                int width = button.GetPreferredSize(Size.Empty).Width + gap;
                button.Size = new Size(Math.Max(width, (int)(80 * scale)), (int)(28 * scale));
                return button;
            }).ToList();
            int rowWidth = row.Sum(button => button.Width + gap / 2) - gap / 2;
            int inside = Math.Max(label.Width, rowWidth);
            // Aligns the row to the right. At scale 1, two buttons of 80 make a row of 168; with a
            // label of 300 they start at 148 and 236, and the last ends at 316, one gap from the
            // edge.
            int left = gap + inside - rowWidth;
            foreach (Button button in row)
            {
                button.Location = new Point(left, label.Bottom + gap);
                left += button.Width + gap / 2;
            }
            form.ClientSize = new Size(inside + 2 * gap, row[0].Bottom + gap);
            form.ShowDialog(owner);
        }
        return pressed;
    }

    static string ChooseFile(bool save, string title, string filter, string folder, string name)
    {
        using (Form owner = InFront())
        using (FileDialog dialog = save ? (FileDialog)new SaveFileDialog() : new OpenFileDialog())
        {
            dialog.Title = title;
            dialog.Filter = filter;
            dialog.InitialDirectory = folder;
            dialog.FileName = name;
            // An empty answer means that the user cancelled.
            return dialog.ShowDialog(owner) == DialogResult.OK ? dialog.FileName : "";
        }
    }

    static float ScaleOf(Form form)
    {
        using (Graphics graphics = form.CreateGraphics()) return graphics.DpiX / 96;
    }

    // An invisible window that owns the box. Windows gives a background program the focus only if
    // it shares its input with the program in front for a moment.
    static Form InFront()
    {
        SetProcessDPIAware();
        Application.EnableVisualStyles();
        // Read before the owner is shown, which could itself become the window in front.
        IntPtr window = GetForegroundWindow();
        Rectangle display = Screen.FromHandle(window).WorkingArea;
        var owner = new Form();
        owner.FormBorderStyle = FormBorderStyle.None;
        owner.StartPosition = FormStartPosition.Manual;
        // File dialogs open with their top left corner here.
        owner.Location = new Point(display.X + display.Width / 6, display.Y + display.Height / 6);
        owner.Size = new Size(1, 1);
        owner.Opacity = 0;
        owner.ShowInTaskbar = false;
        owner.TopMost = true;
        owner.Show();
        uint own = GetCurrentThreadId();
        uint front = GetWindowThreadProcessId(window, IntPtr.Zero);
        // There may be no window in front, which gives thread 0, and a thread cannot be attached
        // to itself.
        bool shares = front != 0 && front != own && AttachThreadInput(own, front, true);
        SetForegroundWindow(owner.Handle);
        // Detached at once, and only if attaching worked, so that the two threads don't go on
        // sharing their input state.
        if (shares) AttachThreadInput(own, front, false);
        return owner;
    }

    [DllImport("user32.dll")]
    static extern bool SetProcessDPIAware();

    [DllImport("user32.dll")]
    static extern IntPtr GetForegroundWindow();

    [DllImport("user32.dll")]
    static extern uint GetWindowThreadProcessId(IntPtr window, IntPtr process);

    [DllImport("user32.dll")]
    static extern bool SetForegroundWindow(IntPtr window);

    [DllImport("user32.dll")]
    static extern bool AttachThreadInput(uint from, uint to, bool attach);

    [DllImport("kernel32.dll")]
    static extern uint GetCurrentThreadId();
}
