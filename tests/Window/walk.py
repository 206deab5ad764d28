"""Starts Tovin, signs in and opens every root screen, finding its way as a screen reader does."""
import os
import subprocess
import sys
import time

import gi

gi.require_version("Atspi", "2.0")
from gi.repository import Atspi, GLib

PICTURES = os.environ.get("TOVIN_PICTURES")
results = []


def controls(node=None):
    """Everything on screen, in reading order."""
    node = node or Atspi.get_desktop(0)
    for i in range(node.get_child_count()):
        child = node.get_child_at_index(i)
        if child and child.get_state_set().contains(Atspi.StateType.SHOWING):
            yield child
        if child:
            yield from controls(child)


def find(role, name="", seconds=20):
    """The first control of this role whose name holds the text; none when it does not come in time."""
    end = time.time() + seconds
    while time.time() < end:
        try:
            for control in controls():
                if control.get_role_name() in role and name in (control.get_name() or ""):
                    return control
        except GLib.GError:
            pass  # the screen changed while it was read
        time.sleep(0.2)
    return None


def box(control):
    return control.get_extents(Atspi.CoordType.SCREEN)


def press(control):
    place = box(control)
    subprocess.run(["xdotool", "mousemove", str(place.x + place.width // 2), str(place.y + place.height // 2), "click", "1"])


def write(field, text):
    press(field)
    subprocess.run(["xdotool", "type", "--delay", "20", text])


def check(what, holds):
    results.append(bool(holds))
    print(("ok      " if holds else "FAILED  ") + what, flush=True)
    return holds


def look(what):
    """A picture of the window as it is: something must be drawn, and every text must be there."""
    time.sleep(1)
    file = os.path.join(PICTURES or os.environ["HOME"], f"window-{what}.png")
    subprocess.run(["import", "-window", "root", file])
    colours = int(subprocess.run(["identify", "-format", "%k", file], capture_output=True, text=True).stdout or 0)
    check(f"{what}: the window shows a picture", colours > 200)
    missing = [control.get_name() for control in controls() if "[[" in (control.get_name() or "")]
    check(f"{what}: no text is missing {missing or ''}", not missing)


def skip_guides():
    """On a new computer each screen has its guides, one after the other."""
    while skip := find(["push button", "button"], "Passer le guide", 4):
        press(skip)
        time.sleep(1)


def walk():
    if not check("the window opens with the sign-in", find(["heading"], "Bienvenue", 300)):
        return
    look("sign-in")
    write(find(["entry"], "E-mail"), "lea")
    write(find(["entry"], "Mot de passe"), "bienvenue")
    press(find(["push button", "button"], "Me connecter"))
    if not check("the first guide welcomes", find(["heading"], "Bienvenue dans Tovin", 60)):
        return
    look("guide")
    skip_guides()
    if not check("the question of the day is asked", find(["label", "text", "static"], "choisis ce qui te ressemble", 60)):
        return
    look("mood")
    subprocess.run(["xdotool", "key", "Escape"])
    if not check("the home screen greets by name", find(["heading"], "Bonjour Léa")):
        return
    look("home")
    profile = find(["push button", "button"], "Mon profil")
    check("home: the user's picture is shown", profile and box(profile).width > 30)
    for name in [control.get_name() for control in controls() if control.get_role_name() == "radio button"]:
        press(find(["radio button"], name))
        skip_guides()
        chosen = find(["radio button"], name)
        check(f"{name}: opens", chosen and chosen.get_state_set().contains(Atspi.StateType.CHECKED))
        look(name)


program = subprocess.Popen(["./run"], stderr=subprocess.DEVNULL)
try:
    walk()
    program.terminate()
    check("the program ends when it is told to", program.wait(20) == 0)
finally:
    program.kill()
print(f"succeeded: {results.count(True)}\nfailed: {results.count(False)}")
sys.exit(not all(results))
