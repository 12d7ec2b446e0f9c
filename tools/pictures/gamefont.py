"""Makes the game's font from Dosis ExtraBold: python3 gamefont.py SOURCE.otf TARGET.ttf

The zero loses its dot, since 8800 reads as 8888 at the size of prices. All digits take the same room, so that a number
stands still while it counts. The licence asks for a name of its own.
"""
import sys

from fontTools.pens.boundsPen import BoundsPen
from fontTools.pens.cu2quPen import Cu2QuPen
from fontTools.pens.recordingPen import RecordingPen
from fontTools.pens.transformPen import TransformPen
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib import TTFont, newTable

FAMILY = "gamefont"
MAXIMAL_ERROR = 1.0  # between a cubic curve and the quadratic ones that replace it, in font units
DIGITS = ("zero", "one", "two", "three", "four", "five", "six", "seven", "eight", "nine")
DIGIT_WIDTH = 552
WIDE_ONE = "one.lnum"  # has a foot, so that it fills its room


def contours_of(glyph):
    pen = RecordingPen()
    glyph.draw(pen)
    contours = []
    for command in pen.value:
        if command[0] == "moveTo":
            contours.append([])
        contours[-1].append(command)
    return contours


def bounds_of(contours):
    recording, bounds = RecordingPen(), BoundsPen(None)
    recording.value = [command for contour in contours for command in contour]
    recording.replay(bounds)
    return bounds.bounds


def area_of(contour):
    left, bottom, right, top = bounds_of([contour])
    return (right - left) * (top - bottom)


def without_dot(name, contours):
    """A dotted zero is an outline, its hole and, smallest of all, the dot."""
    if name != "zero":
        return contours
    dot = min(contours, key=area_of)
    return [contour for contour in contours if contour is not dot]


def centred(contours):
    left, _, right, _ = bounds_of(contours)
    moved = RecordingPen()
    pen = TransformPen(moved, (1, 0, 0, 1, round((DIGIT_WIDTH - left - right) / 2), 0))
    for contour in contours:
        for command, points in contour:
            getattr(pen, command)(*points)
    return [moved.value]


def leave_digits_alone(font):
    """No digit stands nearer to one neighbour than to another."""
    del font["kern"]  # the older form of the other table
    for lookup in font["GPOS"].table.LookupList.Lookup:
        for pairs in lookup.SubTable:
            first = pairs.Coverage.glyphs
            if pairs.Format == 1:
                pairs.PairSet = [seconds for glyph, seconds in zip(first, pairs.PairSet) if glyph not in DIGITS]
                for seconds in pairs.PairSet:
                    records = seconds.PairValueRecord
                    seconds.PairValueRecord = [pair for pair in records if pair.SecondGlyph not in DIGITS]
            else:
                for digit in DIGITS:
                    pairs.ClassDef2.classDefs.pop(digit, None)
            pairs.Coverage.glyphs = [glyph for glyph in first if glyph not in DIGITS]


def convert_outlines(font):
    glyphs = font.getGlyphSet()
    order = font.getGlyphOrder()
    table = newTable("glyf")
    table.glyphOrder = order
    table.glyphs = {}
    for name in order:
        pen = TTGlyphPen(None)
        quadratic = Cu2QuPen(pen, MAXIMAL_ERROR, reverse_direction=True)
        contours = without_dot(name, contours_of(glyphs[WIDE_ONE if name == "one" else name]))
        for contour in centred(contours) if name in DIGITS else contours:
            for command, points in contour:
                getattr(quadratic, command)(*points)
        table.glyphs[name] = pen.glyph()
    font["loca"] = newTable("loca")
    font["glyf"] = table
    for name in order:
        table.glyphs[name].recalcBounds(table)
        width = DIGIT_WIDTH if name in DIGITS else font["hmtx"][name][0]
        font["hmtx"][name] = (width, getattr(table.glyphs[name], "xMin", 0))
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
leave_digits_alone(font)
convert_outlines(font)
rename(font)
font.save(target)
