"""Uses Tovin as a student would: signs in, opens every screen of the bar and every tool, lets it speak, plans an event
and writes to a friend in a second window."""
import array
import json
import os
import subprocess
import sys
import time
from http.client import HTTPConnection
from pathlib import Path

from desktop import ANY, BUTTON, FIELD, HEADING, PATIENCE, SWITCH, TAB, Atspi, Missing, Window, has, until, xdotool

HOME = os.environ["HOME"]
PICTURES = os.environ.get("TOVIN_PICTURES") or HOME
TOOLS = 18
programs = {}
results = []


def check(what, holds):
    results.append(bool(holds))
    print(("ok      " if holds else "FAILED  ") + what, flush=True)


def look(window, what):
    """Something must be drawn, and every text must be there."""
    time.sleep(0.4)  # for the picture; it has mostly faded in by then
    until(f"“{what}” drawn", lambda: window.picture(f"{PICTURES}/window-{what}.png") > 200)
    missing = [name for name in window.names() if "[[" in name]
    check(" ".join([f"{what}: is drawn, with all its texts", *missing]), not missing)


def tell_server(user, method, path, body):
    """What this person does elsewhere."""
    file = Path(os.environ["TOVIN_DATA"], "server.address")
    server = HTTPConnection(until("the server", lambda: file.exists() and file.read_text()).removeprefix("http://"), timeout=PATIENCE)

    def send(method, path, body, **headers):
        server.request(method, path, json.dumps(body), {"Content-Type": "application/json", **headers})
        answer = server.getresponse()
        if answer.status >= 300:
            raise Missing(f"an answer to {path} other than {answer.status}")
        return answer.read()

    token = json.loads(send("POST", "/login", {"identifier": user, "password": "bienvenue"}))["token"]
    send(method, path, body, Authorization=f"Bearer {token}")


def switch_reminders_off(user):
    """Depending on the day and the hour they would cover the screen. Told to the server, because the first may come with the sign-in."""
    reminders = dict.fromkeys(["AgendaReminder", "EveningMoodCheck", "PauseSuggestion", "TodoReminder"], False)
    tell_server(user, "PATCH", "/api/me/notification-prefs", {"enabled": reminders})


def wait_for_guides(user):
    """They are asked for at the start. A very busy computer may answer too late; the program then asks again after a minute."""
    log = Path(HOME, f"{user}.log")
    answer = until("an answer about the guides", lambda: [line for line in log.read_text().splitlines() if "AppGuides" in line])
    if not answer[-1].endswith(": 200"):
        time.sleep(61)


def sign_in(user, command, seconds=PATIENCE):
    """Starts the program, with a file as its loudspeaker and without a camera."""
    devices = {"SDL_AUDIO_DRIVER": "disk", "SDL_AUDIO_DISK_OUTPUT_FILE": f"{HOME}/{user}.raw", "SDL_CAMERA_DRIVER": "dummy"}
    with open(f"{HOME}/{user}.log", "w") as log:
        programs[user] = subprocess.Popen([command], stderr=log, env=os.environ | devices)
    window = Window(programs[user], seconds)
    window.find(BUTTON, "Me connecter", seconds)
    look(window, f"{user}-sign-in")
    switch_reminders_off(user)
    wait_for_guides(user)
    window.write("E-mail", user)
    window.write("Mot de passe", "bienvenue")
    window.press(BUTTON, "Me connecter")
    return window


def leave_the_mood_question(window):
    window.find(HEADING, "Humeur")
    look(window, "mood")
    window.key("Escape")


def go(window, tab):
    window.press(TAB, tab)
    until(f"the screen “{tab}”", lambda: has(window.find(TAB, tab), Atspi.StateType.CHECKED))


def longest_sound(user):
    """In seconds. The short rests between words do not end it, but do not count: quick clicks must not add up to a sentence."""
    with open(f"{HOME}/{user}.raw", "rb") as file:
        played = file.read()
    samples = array.array("f", played[:len(played) // 4 * 4])
    step = 48000 * 2 // 100
    hundredths = "".join("x" if max(samples[at:at + step]) > 0.02 else " " for at in range(0, len(samples), step))
    return max(sound.count("x") for sound in hundredths.split(" " * 20)) / 100


def put_guides_away(window):
    """The first one is skipped, the others are switched off in the settings."""
    window.find(BUTTON, "Passer")
    look(window, "guide")
    window.press(BUTTON, "Passer")
    leave_the_mood_question(window)
    window.press(BUTTON, "Réglages")
    window.press(BUTTON, "Revoir les guides")
    window.find(SWITCH, "Premiers pas")
    for group in window.names(SWITCH):
        if has(window.find(SWITCH, group), Atspi.StateType.CHECKED):
            window.press(SWITCH, group)
    window.press(BUTTON, "OK")
    window.press(BUTTON, "Fermer")
    check("the home screen greets by name", window.find(HEADING, "Bonjour Léa"))


def open_root_screens(window):
    for tab in ["Agenda", "Social", "Outils", "Accueil"]:
        go(window, tab)
        look(window, tab)


def hear_a_sentence(window):
    go(window, "Outils")
    window.press(BUTTON, "Messages prêts")
    window.find(BUTTON, "Dire à voix haute")
    check("nothing is said unasked", longest_sound("lea") < 1)
    window.press(BUTTON, "Dire à voix haute, Je ne peux pas parler")
    check("a ready message is heard", until("a spoken sentence", lambda: longest_sound("lea") > 1))
    window.press(BUTTON, "Retour")


def open_tools(window):
    window.find(HEADING, "Prendre soin de moi")
    buttons = [name.removeprefix("Outils, ") for name in window.names(BUTTON)]  # the focused one says its screen first
    tools = buttons[buttons.index("Mes informations"):]
    check(f"there are {TOOLS} tools", len(tools) == TOOLS)
    for tool in tools:
        window.press(BUTTON, tool)
        if tool == "Bruit autour":
            window.press(BUTTON, "Non merci")  # to the microphone
        window.find(BUTTON, "Retour")
        look(window, tool)
        window.press(BUTTON, "Retour")
        window.find(HEADING, "Prendre soin de moi")


def create_an_event(window):
    go(window, "Agenda")
    window.press(BUTTON, "Ajouter un événement")
    window.write("Titre", "Promenade au parc")
    window.press(BUTTON, "Enregistrer")
    check("a new event stands in the agenda", window.find(BUTTON, "Promenade au parc"))
    look(window, "event")


def open_chat(window, friend):
    go(window, "Social")
    window.press(BUTTON, "Contacts")
    window.press(BUTTON, friend)
    window.find(BUTTON, "Bloquer")  # the card is open: the rows behind it have such buttons too
    window.press(BUTTON, "Écrire")
    window.find(BUTTON, "Envoyer")


def write_to_a_second_window(window):
    other = sign_in("nadia", "artifacts/Tovin/Tovin")
    leave_the_mood_question(other)
    open_chat(other, "Léa")
    open_chat(window, "Nadia Lambert")
    window.write("Ton message", "On se retrouve devant la BU")
    window.press(BUTTON, "Envoyer")
    check("a message arrives in the second window", other.find(ANY, "On se retrouve devant la BU"))
    look(other, "chat")
    alert_the_minimised(other, window)


def shown_windows():
    return xdotool("search", "--onlyvisible", "--name", "Tovin").split()


def alert_the_minimised(other, window):
    """This desktop has no service for notices, so the window itself must come, and leave the keyboard where it is."""
    xdotool("windowminimize", other.id)
    until("the minimised window away", lambda: other.id not in shown_windows())
    window.press(FIELD, "Ton message")
    tell_server("lea", "POST", "/api/alerts", {"type": "not_well", "recipient_ids": ["rel_5"]})
    other.find(ANY, "Je ne vais pas bien")
    check("an alert brings a minimised window back", until("the alerted window", lambda: other.id in shown_windows()))
    check("the keyboard stays where somebody writes", until("the keyboard", lambda: xdotool("getactivewindow") == window.id))


def end_programs():
    for user, program in reversed(programs.items()):  # the first one holds the server
        program.terminate()
        check(f"{user}: the program ends when it is told to", program.wait(PATIENCE) == 0)
        with open(f"{HOME}/{user}.log") as log:
            errors = [line for line in log if " ERROR " in line]
        check(f"{user}: no error is logged {''.join(errors)}", not errors)


try:
    lea = sign_in("lea", "./run", seconds=1800)  # the first start builds
    for step in put_guides_away, open_root_screens, hear_a_sentence, open_tools, create_an_event, write_to_a_second_window:
        step(lea)
    end_programs()
except Missing as missing:
    check(f"{missing} comes", False)
    subprocess.run(["import", "-window", "root", f"{PICTURES}/window-failed.png"])
    for user, program in programs.items():
        subprocess.run(["tail", "-n", "15", f"{HOME}/{user}.log"])
        if program.poll() is None:
            print(user, "sees:", Window(program).names())
finally:
    for program in programs.values():
        program.kill()
print(f"succeeded: {results.count(True)}\nfailed: {results.count(False)}")
sys.exit(not all(results))
