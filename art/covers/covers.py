"""Game covers: one large object on a coloured background, inside the middle 74 % of the height.
blender -b -P art/run.py -- covers/covers.py OUT [game ...]
"""

from covers import action_games, board_games, night_games
from studio import finishing, scene

SIZE = 400
COVERS = {
    'tic-tac-toe': board_games.tic_tac_toe,
    'chess': board_games.knight,
    'hokm-pasoor': board_games.hokm,
    'quoridor': board_games.quoridor,
    'ludo': board_games.ludo,
    'football': action_games.football_cover,
    'billiards': action_games.billiards,
    'hot-potato': action_games.bomb,
    'disco-party': action_games.disco_party,
    'color-floor': action_games.color_floor,
    'volleyball': action_games.volleyball,
    'arena-3d': action_games.arena_3d,
    'laser-runner': action_games.laser_runner,
    'mafia': night_games.mafia,
    'table-arena': night_games.table_arena,
    'tools': night_games.tools,
    'default': night_games.gamepad,
}


def picture(game, path):
    scene.begin(160)
    frame = COVERS[game]()
    scene.lights(center=(0, 0, 0.8), radius=1.15)
    scene.shadow_ground(6)
    scene.camera(pitch=frame['pitch'], lens=90, look=frame['look'], scale=frame['scale'])
    ground = {key: frame[key] for key in ('low', 'high', 'glow', 'bloom') if key in frame}
    scene.shoot(path, SIZE, finish=finishing.stage(**ground))


def main(out, *names):
    for game in names or COVERS:
        picture(game, f'{out}/{game}.png')
