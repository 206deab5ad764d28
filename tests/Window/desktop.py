"""Tovin's window as a screen reader finds it, and the mouse and keyboard to use it with."""
import subprocess
import time

import gi

gi.require_version("Atspi", "2.0")
from gi.repository import Atspi, GLib

ANY = ()
BUTTON = ("push button", "button", "toggle button")
TAB = ("radio button",)
SWITCH = ("check box", "toggle button")
HEADING = ("heading",)
FIELD = ("entry",)

# In seconds. Only a fault uses it up, so it is enough for a very busy computer.
PATIENCE = 120


class Missing(Exception):
    """What was waited for has not come."""


def until(what, look, seconds=PATIENCE):
    """Looks again and again, until something is seen."""
    end = time.time() + seconds
    while time.time() < end:
        try:
            if seen := look():
                return seen
        except GLib.GError:
            pass  # the screen changed while it was read
        time.sleep(0.1)
    raise Missing(what)


def xdotool(*words):
    command = ["xdotool", *map(str, words)]
    try:
        return subprocess.run(command, capture_output=True, text=True, timeout=PATIENCE).stdout.strip()
    except subprocess.TimeoutExpired:
        raise Missing(f"the end of “{' '.join(command)}”")


def children(node):
    return [child for i in range(node.get_child_count()) if (child := node.get_child_at_index(i))]


def has(control, state):
    return control.get_state_set().contains(state)


def place(control):
    box = control.get_extents(Atspi.CoordType.SCREEN)
    return box.x, box.y, box.width, box.height


class Window:
    """The window of one process."""

    def __init__(self, process, seconds=PATIENCE):
        def programs():
            if process.poll() is not None:
                raise Missing("a program that does not end by itself")
            return [program for program in children(Atspi.get_desktop(0)) if program.get_process_id() == process.pid]

        self.program = until("the program", programs, seconds)[0]
        self.id = until("its window", lambda: xdotool("search", "--onlyvisible", "--pid", process.pid))

    def controls(self, roles=ANY, node=None):
        """What the window holds, in reading order."""
        for child in children(node or self.program):
            if roles == ANY or child.get_role_name() in roles:
                yield child
            yield from self.controls(roles, child)

    def names(self, roles=ANY):
        return until("any control", lambda: [name for control in self.controls(roles) if (name := control.get_name())])

    def find(self, roles, name, seconds=PATIENCE):
        """The first control of one of these roles whose name holds the text."""
        fitting = lambda: next((control for control in self.controls(roles) if name in (control.get_name() or "")), None)
        return until(f"“{name}”", fitting, seconds)

    def press(self, roles, name):
        """Clicks a control once it is in view and has come to rest."""
        last = None

        def resting():
            nonlocal last
            control = self.find(roles, name)
            control.grab_focus()
            before, last = last, place(control)
            return has(control, Atspi.StateType.ENABLED) and last == before

        xdotool("windowactivate", "--sync", self.id)
        until(f"“{name}” at rest", resting)
        x, y, width, height = last
        xdotool("mousemove", x + width // 2, y + height // 2, "click", 1)

    def write(self, name, text):
        self.press(FIELD, name)
        until(f"the keyboard in “{name}”", lambda: has(self.find(FIELD, name), Atspi.StateType.FOCUSED))
        xdotool("key", "ctrl+a", "type", "--delay", 10, text)

    def key(self, key):
        xdotool("windowactivate", "--sync", self.id, "key", key)

    def picture(self, file):
        """Keeps a picture of the window and counts its colours."""
        subprocess.run(["import", "-window", self.id, file], check=True)
        return int(subprocess.check_output(["identify", "-format", "%k", file]))
