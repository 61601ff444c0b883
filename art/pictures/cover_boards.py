"""Cover subjects of the board and card games. Each builds its object and returns the picture's frame."""
import chess_pieces as chess
import studio as st
from mathutils import Matrix
from parts import group, place, pose
from sdf import *
from suits import card, suit_materials

PIPS = {1: [(0, 0)], 3: [(-1, -1), (0, 0), (1, 1)], 5: [(-1, -1), (1, 1), (-1, 1), (1, -1), (0, 0)]}
WHITE = ('#ffffff', '#dcd4f6')


def knight():
    m = chess.mats()
    m['shine'] = st.light('#ffffff', 1.2)

    def build():
        chess.foot(m, .54, .34, .46)
        chess.ring(m, .37, .065, .45)
        chess.horse(m, 1)
        bridle = st.toy('#18b9c8', '#0d7fb5', rough=.25, coat=.6)
        place(mesh(torus(.2, .026), 'noseband', n=80, mat=bridle), -.27, 0, .95, (0, 58, 0))
        for side in (1, -1):
            place(mesh(prism(star(8, .062, .046), .04, .01).rot(90), 'star', n=40, mat=m['trim']), -.25, side * .205, .99)
    pose(group(build), r=(0, 0, 30))
    return dict(pitch=9, low='#123f7c', high='#2fa6dd', scale=2.3, look=(0, 0, .76))


def die():
    """Cube with rounded edges and sunk pips on the three faces that are seen."""
    ink, red = st.ink('#2a2660'), st.toy('#ff4d57', '#d42a4d', rough=.2, coat=.8)
    pips = []
    for count, side in ((5, 'z'), (1, '-y'), (3, '-x')):
        for a, b in PIPS[count]:
            a, b = a * .26, b * .26
            pips.append((count, {'z': (a, b, .5), '-y': (a, -.5, b), '-x': (-.5, a, b)}[side]))
    radius = lambda count: .17 if count == 1 else .098
    holes = S(lambda p: np.min([np.linalg.norm(p - np.array([c * 1.02 for c in at], F), axis=1) - radius(n) for n, at in pips], 0))
    mesh(carve(box(1, 1, 1, .17), holes, .03), 'die', n=150, mat=st.toy(*WHITE, rough=.25, coat=.7, glow=.1))
    for count, at in pips:
        at = np.array(at)
        facing = np.abs(at) > .49
        pip = mesh(ellipsoid(*np.where(facing, radius(count) * .55, radius(count) * .96)), 'pip', n=30, mat=red if count == 1 else ink)
        pip.matrix_world = Matrix.Translation(np.where(facing, np.sign(at) * (.5 - radius(count) * .60), at).tolist())


def pawn(colour, foot):
    m = st.toy(colour, foot, rough=.25, coat=.7, glow=.35)
    turn([(0, 0), (.27, 0), (.27, .09), (.21, .17), (.1, .42), (0, .42)], [0, .05, .05, .06, .1, 0], mat=m)
    turn([(0, .4), (.16, .4), (.16, .46), (0, .46)], .03, mat=m)
    mesh(sphere(.17).at(0, 0, .6), 'head', n=40, mat=m)


def ludo():
    pose(pose(group(die), r=(0, 0, 40)), 0, .15, .86, (14, -6, 0), 1.16)
    for colour, foot, x, y, s in (('#ff5a5f', '#c42850', -1.02, -.12, 1.12), ('#2fa8ff', '#1c58c8', -.62, -.78, 1.18),
                                  ('#ffc830', '#f08a1a', .60, -.82, 1.18), ('#58cf5a', '#1e9160', 1.04, -.16, 1.12)):
        pose(group(pawn, colour, foot), x, y, 0, s=s)
    return dict(pitch=22, low='#4a2a9c', high='#a977f2', scale=2.85, look=(0, -.1, .70))


def tic_tac_toe():
    """A board that leans back a little, with a winning row of crosses."""
    cross_mat = st.toy('#ff5d57', '#d92d55', rough=.25, coat=.7)
    ring_mat = st.toy('#2fd0ea', '#1683d6', rough=.25, coat=.7)
    cross = melt(capsule((-.17, -.17, 0), (.17, .17, 0), .085), capsule((-.17, .17, 0), (.17, -.17, 0), .085), .03)
    marks = {(0, 0): 'x', (1, 1): 'x', (2, 2): 'x', (0, 1): 'o', (2, 0): 'o', (1, 2): 'o'}

    def build():
        place(rbox(2.12, 2.12, .24, .11, mat=st.toy('#2d62bd', '#1c3f8a', rough=.3)), z=-.14)
        tile = st.toy('#fff1d6', '#f3d6a8', rough=.4, glow=.2)
        for x in range(3):
            for y in range(3):
                place(rbox(.60, .60, .16, .06, mat=tile), (x - 1) * .65, (y - 1) * .65, .02)
                mark = marks.get((x, y))
                if mark:
                    shape = cross if mark == 'x' else torus(.18, .08)
                    place(mesh(shape, mark, n=90, mat=cross_mat if mark == 'x' else ring_mat), (x - 1) * .65, (y - 1) * .65, .15)
    pose(pose(group(build), r=(0, 0, -12)), 0, 0, .92, (52, 0, 0))
    return dict(pitch=14, low='#0f7d78', high='#54d8b4', scale=2.95, look=(0, 0, .86))


def hokm():
    """A fan of four cards, the ace of spades in front."""
    white, m = st.toy('#fffdf8', '#f2e6f2', rough=.35, coat=.4, glow=.1), suit_materials()
    for i, (name, angle) in enumerate((('diamonds', 42), ('clubs', 20), ('hearts', -2), ('spades', -24))):
        cards = pose(group(card, name, m, white, name == 'spades'), 0, 0, 1.15)
        pose(cards, 0, -.09 * i, .02, (-5, -angle, 0), .80)
    return dict(pitch=6, low='#7a1230', high='#f0624e', scale=3.0, look=(-.06, 0, .92))


def quoridor():
    """The blue pawn finds walls on two sides; the red one waits behind."""
    tile, base = st.toy('#ffe6bd', '#efc48a', rough=.45, coat=.15), st.toy('#b8713f', '#7c4434', rough=.5)
    wood, cap = st.toy('#f59a3c', '#c25a2c', rough=.4, coat=.3), st.toy('#ffd27a', '#f5a03c', rough=.35)

    def build():
        place(rbox(2.5, 2.5, .2, .08, mat=base), z=-.18)
        for x in range(3):
            for y in range(3):
                place(rbox(.68, .68, .12, .05, mat=tile), (x - 1) * .8, (y - 1) * .8, -.05)

        def wall():
            place(rbox(1.56, .17, .52, .06, mat=wood), z=.22)
            place(rbox(1.62, .23, .12, .05, mat=cap), z=.48)
        pose(group(wall), -.4, .4, 0)
        pose(group(wall), .4, -.4, 0, (0, 0, 90))
        pose(group(pawn, '#2fa8ff', '#1c58c8'), 0, -.12, 0, s=1.55)
        pose(group(pawn, '#ff5a5f', '#c42850'), .82, .82, 0, s=1.25)
    pose(group(build), z=.28, r=(0, 0, -24))
    return dict(pitch=30, low='#1c6b3c', high='#9ad84e', scale=3.5, look=(0, 0, .50))
