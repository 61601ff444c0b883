"""Makes the Persian half of the display font from its npm package: python3-fonttools and python3-brotli of Debian.

Lalezar has no glyphs for the marks that join and part letters. Safari then takes the letter before such a mark from
another font, too, so they get empty glyphs here. Hints, which phones ignore, are left out: they are half of the file.
"""

from fontTools.ttLib import TTFont
from fontTools.ttLib.tables._g_l_y_f import Glyph

source = 'node_modules/@fontsource/lalezar/files/lalezar-arabic-400-normal.woff2'
target = 'src/ui/fonts/lalezar-arabic.woff2'
# Zero-width non-joiner and joiner, left-to-right and right-to-left mark.
marks = range(0x200C, 0x2010)

font = TTFont(source, recalcTimestamp=False)
glyphs = font['glyf']
for mark in marks:
    name = f'uni{mark:04X}'
    glyphs[name] = Glyph()
    font['hmtx'][name] = (0, 0)
    for table in font['cmap'].tables:
        table.cmap[mark] = name

for table in ('fpgm', 'prep', 'cvt '):
    del font[table]
for name in font.getGlyphOrder():
    glyphs[name].removeHinting()

font.save(target)
