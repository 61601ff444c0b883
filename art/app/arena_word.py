"""The home page's word "Arena", in the letters of the logo.
    blender -b -P art/run.py -- app/arena_word.py [out folder]"""
import sys
import bpy
from app import brand
from studio import scene as st
from app.brand import bow

brand.LETTERS = [
    (1.04, [[(0, 0), (.52, 1.42), (1.04, 0)], [(.24, .46), (.80, .46)]]),
    (.50, [[(0, .98), (0, 0)], [(0, .52), (.10, .80), (.28, .95), (.50, .95)]]),
    (.88, [[(.04, .51), (.86, .51)], bow(.44, .49, .44, .49, 2, 318, 24)]),
    (.76, [[(0, .98), (0, 0)], [*bow(.38, .58, .38, .38, 180, 0), (.76, 0)]]),
    (.84, [bow(.42, .49, .42, .49, 0, 360, 26), [(.84, .98), (.84, 0)]]),
]

if __name__ == '__main__':
    a = sys.argv[sys.argv.index('--') + 1:] if '--' in sys.argv else []
    st.begin(128); brand.word(); bpy.data.objects['star'].location.x += .05
    st.lights(center=(0, 0, .8), radius=2.6); st.camera(pitch=3, yaw=0, lens=110, look=(0, 0, .82), scale=6.5)
    st.shoot(f'{a[0] if a else "out"}/arena-logo.png', (640, 270), ss=2)
