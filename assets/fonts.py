"""Cuts the app's typefaces down to what it needs, and draws the peso sign that the interface's lacks.

    npm install --no-save @expo-google-fonts/poppins@0.4.1 @expo-google-fonts/geist-mono@0.4.3
    python3 assets/fonts.py    # with fontTools
"""

from pathlib import Path

from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.pens.transformPen import TransformPen
from fontTools.subset import Options, Subsetter
from fontTools.ttLib import TTFont

ROOT = Path(__file__).parent.parent
PACKAGES = ROOT / 'node_modules/@expo-google-fonts'
CUT = ROOT / 'src/startup/fonts'

PESO = 0x20B1
# Latin letters with all accents, punctuation, currencies, arrows and mathematical signs.
WANTED = [*range(0x20, 0x250), *range(0x1E00, 0x1F00), *range(0x2000, 0x2300)]


def cut(source: str, name: str, style: str, change) -> None:
    package, family = source.split('/')
    font = TTFont(PACKAGES / package / style / f'{family}_{style}.ttf', recalcTimestamp=False)
    change(font)
    options = Options(hinting=False, layout_features=['kern', 'mark', 'mkmk'], name_IDs=[0, 1, 2, 4, 6, 13, 14])
    subsetter = Subsetter(options)
    subsetter.populate(unicodes=WANTED)
    subsetter.subset(font)
    font.save(CUT / f'{name}_{style}.ttf')


def draw_peso(font: TTFont) -> None:
    """A "P" with two bars. Inside the bowl they are thin, so that it stays open in heavy weights."""
    letter = font['glyf']['P']
    edge = [*letter.coordinates[: letter.endPtsOfContours[0] + 1]]
    bowl = [*letter.coordinates[letter.endPtsOfContours[0] + 1 :]]
    left, right = min(x for x, _ in edge), max(x for x, _ in edge)
    low, high = min(y for _, y in bowl), max(y for _, y in bowl)
    stem = min(x for x, _ in bowl) - left

    thick = 0.33 * stem + 26
    thin = min(thick, 0.2 * (high - low))
    reach = 52 + 0.08 * stem
    pen = TTGlyphPen(font.getGlyphSet())
    shift = max(0, reach + 24 - left)
    place = TransformPen(pen, (1, 0, 0, 1, round(shift), 0))
    font.getGlyphSet()['P'].draw(place)
    apart = max(0.25 * (high - low), thick / 2 + 26)
    for middle in ((low + high) / 2 - apart, (low + high) / 2 + apart):
        for start, end, height in (
            (left - reach, left + 20, thick),
            (left, right - 20, thin),
            (right - stem / 2, right + reach, thick),
        ):
            draw_bar(place, round(start), round(end), round(middle - height / 2), round(middle + height / 2))

    font.setGlyphOrder([*font.getGlyphOrder(), 'peso'])
    font['glyf']['peso'] = pen.glyph()
    font['glyf']['peso'].recalcBounds(font['glyf'])
    font['hmtx']['peso'] = (round(shift + right + reach + 50), font['glyf']['peso'].xMin)
    for table in font['cmap'].tables:
        table.cmap[PESO] = 'peso'


def draw_bar(pen, left: int, right: int, low: int, high: int) -> None:
    pen.moveTo((left, low))
    pen.lineTo((left, high))
    pen.lineTo((right, high))
    pen.lineTo((right, low))
    pen.closePath()


def open_zero(font: TTFont) -> None:
    """A stroke through each zero makes amounts harder to read."""
    for table in font['cmap'].tables:
        table.cmap[ord('0')] = 'zero.ss09'


for style in ('400Regular', '500Medium', '600SemiBold', '700Bold', '800ExtraBold'):
    cut('poppins/Poppins', 'Poppins', style, draw_peso)
for style in ('400Regular', '700Bold'):
    cut('geist-mono/GeistMono', 'Figures', style, open_zero)
