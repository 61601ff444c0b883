"""Game covers: one strong object on a coloured ground, inside the middle 74 % of the height.
blender -b -P art/run.py -- covers/covers.py OUT [game ...]"""

import sys

from covers import action_games as action
from covers import board_games as boards
from covers import night_games as night
from studio import scene as st

SIZE = 400
COVERS = {
    'tic-tac-toe': boards.tic_tac_toe,
    'chess': boards.knight,
    'hokm-pasoor': boards.hokm,
    'quoridor': boards.quoridor,
    'ludo': boards.ludo,
    'football': action.football_cover,
    'billiards': action.billiards,
    'hot-potato': action.bomb,
    'disco-party': action.disco_party,
    'color-floor': action.color_floor,
    'volleyball': action.volleyball,
    'mafia': night.mafia,
    'table-arena': night.table_arena,
    'tools': night.tools,
    'default': night.gamepad,
}


def picture(game, path):
    st.begin(160)
    frame = COVERS[game]()
    st.lights(center=(0, 0, 0.8), radius=1.15)
    st.catcher(6)
    st.camera(pitch=frame['pitch'], lens=90, look=frame['look'], scale=frame['scale'])
    st.shoot(path, SIZE, post=st.stage(frame['low'], frame['high'], bloom=frame.get('bloom', 0)))


if __name__ == '__main__':
    out, *games = sys.argv[sys.argv.index('--') + 1 :]
    for game in games or COVERS:
        picture(game, f'{out}/{game}.png')
