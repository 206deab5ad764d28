#!/usr/bin/env python3
"""Makes the videos of the help: pictures of the gallery, each with a sentence below it, over one of the program's calm sounds.

Nothing in them moves but a slow fade. It needs the .NET SDK, `ffmpeg` and `convert`.
Run it when these screens have changed and commit the files: tools/make-help-videos.py
The screens show the moment at which they are taken: a weekday afternoon has the most to show.
"""
import os
import pathlib
import subprocess
import tempfile

ROOT = pathlib.Path(__file__).resolve().parent.parent
FOLDER = ROOT / "src/Tovin.Backend/Help/Videos"
FONT = ROOT / "src/Tovin/Assets/Fonts/Lexend_500Medium.ttf"
SOUND = ROOT / "src/Tovin/Assets/Sounds/calm-chord.mp3"
WIDTH, HEIGHT, BAND = 480, 672, 128
SECONDS = 30  # the articles name this length
FADE = 0.6

# By the slug of the article: the scenes, and what is written below each.
VIDEOS = {
    "decouvrir-tovin": [
        ("Shell/MenuHome", "L’accueil montre ton humeur, ton énergie et tes outils."),
        ("Calendar/MenuAgenda samples", "L’agenda garde tes cours et tes autres événements."),
        ("Social/MenuSocial", "Dans Social, tu retrouves tes contacts et tes groupes."),
        ("Shell/MenuWidgets", "Dans Outils, choisis ce qui t’aide. Un seul suffit."),
        ("Social/PopupAlert", "Si ça ne va pas, «\u00a0Prévenir\u00a0» alerte un proche."),
    ],
    "comprendre-mon-energie": [
        ("Wellness/MenuWidgetMyEnergy", "Dans «\u00a0Mon énergie\u00a0», choisis tes points pour une journée."),
        ("Calendar/PopupAgendaEvent energy", "Un événement prend des points, ou en redonne."),
        ("Wellbeing/PopupGraphEnergy", "La courbe montre ce qu’il te reste, heure par heure."),
        ("Shell/MenuHome", "L’accueil montre ton énergie du moment."),
        ("Wellness/MenuWidgetCalmMeDown", "Quand elle baisse, tu as le droit de faire une pause."),
    ],
}


def run(*command, **options):
    done = subprocess.run([str(word) for word in command], capture_output=True, text=True, **options)
    if done.returncode != 0:
        raise SystemExit(done.stdout + done.stderr)


def take_pictures(work):
    scenes = {scene for slides in VIDEOS.values() for scene, _ in slides}
    run("dotnet", "run", "--project", ROOT / "tests/Tovin.Gallery", "--", "--pictures", work, "--size", f"{WIDTH}x{HEIGHT}", *scenes,
        env={**os.environ, "TOVIN_DATA": str(work / "data")})


def make_slide(work, scene, sentence, slide):
    picture = work / f"{scene.replace('/', '-')}-rivage.png"
    run("convert", "-background", "#22343c", "-gravity", "center", picture,
        "(", "-size", f"{WIDTH - 32}x{BAND}", "-font", FONT, "-pointsize", 27, "-fill", "white", f"caption:{sentence}", ")", "-append", slide)


def make_video(work, slug, slides):
    each = SECONDS / len(slides)
    inputs, fades = [], "[0]null[v0]"
    for index, (scene, sentence) in enumerate(slides):
        slide = work / f"{slug}-{index}.png"
        make_slide(work, scene, sentence, slide)
        inputs += ["-loop", 1, "-framerate", 10, "-t", each + FADE, "-i", slide]
        if index > 0:
            fades += f";[v{index - 1}][{index}]xfade=duration={FADE}:offset={index * each}[v{index}]"
    run("ffmpeg", "-y", "-v", "error", *inputs, "-i", SOUND, "-filter_complex", fades,
        "-map", f"[v{len(slides) - 1}]", "-map", f"{len(slides)}:a", "-t", SECONDS,
        "-c:v", "libx264", "-preset", "slow", "-tune", "stillimage", "-crf", 27, "-g", 300, "-pix_fmt", "yuv420p",
        "-c:a", "aac", "-b:a", "24k", "-map_metadata", -1, "-movflags", "+faststart", FOLDER / f"{slug}.mp4")


with tempfile.TemporaryDirectory() as folder:
    take_pictures(pathlib.Path(folder))
    for name, its_slides in VIDEOS.items():
        make_video(pathlib.Path(folder), name, its_slides)
