#!/usr/bin/env python3
"""Makes the files of the server's sample documents, ambiance and useful apps. Needs ImageMagick.

Run it after a change and commit the files: tools/make-samples.py
"""
import array
import math
import pathlib
import subprocess
import wave

ROOT = pathlib.Path(__file__).parent.parent
SERVER = ROOT / "src/Tovin.Backend"
FONT = str(min(ROOT.glob("src/Tovin/Assets/**/Lexend*Regular*.ttf")))


def draw(path, *steps):
    subprocess.run(["convert", *steps, "-strip", "-depth", "8", str(SERVER / path)], check=True)


def lake():
    draw("Ambiances/Samples/lac-au-soir.jpg", "-size", "768x640", "gradient:#6F86B8-#F6D3B4",
         "-fill", "#FDF0D8", "-draw", "circle 480,500 480,560",
         "-fill", "#8E8DB3", "-draw", "path 'M0,640 L0,470 C150,380 260,500 420,570 S660,520 768,490 L768,640 Z'",
         "-fill", "#646F9A", "-draw", "path 'M0,640 L0,570 C160,530 300,620 470,620 S680,570 768,580 L768,640 Z'",
         "(", "+clone", "-flip", "-crop", "768x384+0+0", "+repage", "-blur", "0x7", "-fill", "#4F6A96", "-colorize", "30", ")",
         "-append", "-quality", "88")


def chord():
    """Every tone and every swell fits the length a whole number of times, so the loop has no seam."""
    rate, seconds = 11025, 10
    tones = [(261.6, 0.0), (329.6, 0.3), (392.0, 0.6)]

    def level(time):
        return sum(math.sin(math.tau * pitch * time) * (0.06 + 0.03 * math.sin(math.tau * (time / seconds + lag))) for pitch, lag in tones)

    with wave.open(str(SERVER / "Ambiances/Samples/accord-lent.wav"), "wb") as file:
        file.setparams((1, 2, rate, 0, "NONE", ""))
        file.writeframes(array.array("h", (round(32767 * level(i / rate)) for i in range(rate * seconds))).tobytes())


def card():
    draw("Documents/Samples/carte-etudiante.png", "-size", "640x640", "xc:#EEF1F7", "-font", FONT,
         "-fill", "#46598C", "-draw", "roundrectangle 40,150 600,490 28,28", "-fill", "white",
         "-pointsize", "30", "-annotate", "+80+220", "Université du Val-Clair", "-pointsize", "52", "-annotate", "+80+340", "Léa Moreau",
         "-pointsize", "26", "-annotate", "+80+400", "Licence de psychologie", "-annotate", "+80+440", "N° 21904518", "-colors", "64")


def letter():
    """One page of real text, which a screen reader can read."""
    lines = ["Aménagements des examens", "", "Léa Moreau, licence de psychologie", "",
             "- Un tiers de temps en plus", "- Une salle calme, en petit groupe", "- Casque antibruit autorisé", "", "Mission handicap, Université du Val-Clair"]
    text = "BT /F 14 Tf 24 TL 72 780 Td " + " ".join(f"({line}) '" for line in lines) + " ET"
    objects = ["<</Type/Catalog/Pages 2 0 R/Lang(fr)>>", "<</Type/Pages/Kids[3 0 R]/Count 1>>",
               "<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>>",
               f"<</Length {len(text)}>>\nstream\n{text}\nendstream", "<</Type/Font/Subtype/Type1/BaseFont/Helvetica/Encoding/WinAnsiEncoding>>"]
    pdf, places = "%PDF-1.4\n%âãÏÓ\n", "0000000000 65535 f \n"
    for number, body in enumerate(objects, 1):
        places += f"{len(pdf):010} 00000 n \n"
        pdf += f"{number} 0 obj\n{body}\nendobj\n"
    pdf += f"xref\n0 {len(objects) + 1}\n{places}trailer\n<</Size {len(objects) + 1}/Root 1 0 R>>\nstartxref\n{len(pdf)}\n%%EOF\n"
    (SERVER / "Documents/Samples/amenagements.pdf").write_bytes(pdf.encode("cp1252"))


def icons():
    """The first letter of each app, on a colour of its own."""
    icons = {"psy": ("S", "#3F8F8A"), "nuit": ("N", "#646F9A"), "etudiant": ("É", "#5B7DB8"), "aides": ("1", "#5C9A5A"),
             "services": ("M", "#B8893B"), "date": ("F", "#A86A4A"), "images": ("A", "#B0567A"), "sante": ("S", "#7A6FB0")}
    for name, (letter, colour) in icons.items():
        draw(f"Documents/UsefulApps/Samples/app-{name}.png", "-size", "128x128", f"xc:{colour}", "-font", FONT, "-fill", "white",
             "-gravity", "center", "-pointsize", "72", "-annotate", "+0+0", letter)


for make in lake, chord, card, letter, icons:
    make()
