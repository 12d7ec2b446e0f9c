"""Makes the game's font from Dosis ExtraBold: python3 gamefont.py SOURCE.otf TARGET.ttf

The zero loses its dot, since 8800 reads as 8888 at the size of prices. The licence asks for a name of its own.
"""
import sys

from fontTools.pens.boundsPen import BoundsPen
from fontTools.pens.cu2quPen import Cu2QuPen
from fontTools.pens.recordingPen import RecordingPen
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib import TTFont, newTable

FAMILY = "gamefont"
MAXIMAL_ERROR = 1.0  # between a cubic curve and the quadratic ones that replace it, in font units


def contours_of(glyph):
    pen = RecordingPen()
    glyph.draw(pen)
    contours = []
    for command in pen.value:
        if command[0] == "moveTo":
            contours.append([])
        contours[-1].append(command)
    return contours


def area_of(contour):
    recording, bounds = RecordingPen(), BoundsPen(None)
    recording.value = contour
    recording.replay(bounds)
    left, bottom, right, top = bounds.bounds
    return (right - left) * (top - bottom)


def without_dot(name, contours):
    """A dotted zero is an outline, its hole and, smallest of all, the dot."""
    if name.split(".")[0] != "zero" or len(contours) < 3:
        return contours
    dot = min(contours, key=area_of)
    return [contour for contour in contours if contour is not dot]


def convert_outlines(font):
    glyphs = font.getGlyphSet()
    order = font.getGlyphOrder()
    table = newTable("glyf")
    table.glyphOrder = order
    table.glyphs = {}
    for name in order:
        pen = TTGlyphPen(None)
        quadratic = Cu2QuPen(pen, MAXIMAL_ERROR, reverse_direction=True)
        for contour in without_dot(name, contours_of(glyphs[name])):
            for command, points in contour:
                getattr(quadratic, command)(*points)
        table.glyphs[name] = pen.glyph()
    font["loca"] = newTable("loca")
    font["glyf"] = table
    for name in order:
        table.glyphs[name].recalcBounds(table)
        font["hmtx"][name] = (font["hmtx"][name][0], getattr(table.glyphs[name], "xMin", 0))
    del font["CFF "]
    if "VORG" in font:
        del font["VORG"]

    limits = font["maxp"]
    limits.tableVersion = 0x00010000
    limits.maxZones = 1
    for field in ("maxTwilightPoints", "maxStorage", "maxFunctionDefs", "maxInstructionDefs", "maxStackElements",
                  "maxSizeOfInstructions", "maxComponentElements"):
        setattr(limits, field, 0)
    limits.recalc(font)
    font["post"].formatType = 3.0
    font.sfntVersion = "\000\001\000\000"


def rename(font):
    names = font["name"]
    for record in (16, 17, 21, 22):
        names.removeNames(nameID=record)
    texts = {1: FAMILY, 2: "Regular", 3: FAMILY, 4: FAMILY, 6: FAMILY}
    for record in names.names:
        if record.nameID in texts:
            record.string = texts[record.nameID]
    font["OS/2"].usWeightClass = 400
    font["OS/2"].fsSelection = 1 << 6
    font["head"].macStyle = 0


source, target = sys.argv[1:]
font = TTFont(source, recalcTimestamp=False)
convert_outlines(font)
rename(font)
font.save(target)
