"""Cover subjects of the remaining games: night table, masked guest, tools and the general cover."""
import studio as st
from mathutils import Matrix
from parts import group, place, plate, pose
from sdf import *


def mafia():
    """A masked guest with hat and raised collar."""
    hat, band = st.toy('#3b3478', '#1c1745', rough=.45, coat=.2, glow=.35), st.toy('#ff5360', '#c2264e', rough=.3)
    skin, ink = st.toy('#ffdcb4', '#ffb98c', rough=.42, coat=.2, glow=.2), st.ink('#1d1740')

    def build():
        mesh(melt(sphere(.56).stretch(1.05, .95, 1), ellipsoid(.42, .4, .3).at(0, -.04, -.28), .12), 'head', n=90, mat=skin)
        mesh(ellipsoid(.11, .12, .1).at(0, -.57, -.1), 'nose', n=40, mat=skin)
        mask = S(lambda p: np.abs(np.linalg.norm(p / np.array([1.05, .95, 1], F), axis=1) - .575) - .03)
        slot = melt(ellipsoid(.30, 1, .2).at(.23, -.5, .03), ellipsoid(.30, 1, .2).at(-.23, -.5, .03), .08)
        mask = common(mask, slot, .03)
        mesh(mask, 'mask', n=130, mat=ink)
        white = st.toy('#ffffff', '#efe9ff', rough=.2, emit=.25)
        for side in (1, -1):
            lid = plane((side * -.34, 0, 1), .035)
            place(mesh(common(ellipsoid(.125, .05, .105), lid, .02), 'eye', n=60, mat=white), side * .215, -.575, .03, (0, 0, side * 20))
            place(mesh(common(sphere(.048), lid, .01), 'pupil', n=40, mat=ink), side * .2, -.615, .0, (0, 0, side * 20))
        mesh(tube([(x, -.555 + .5 * x * x, -.33 + .5 * (x - .02) ** 2 + .16 * x) for x in np.linspace(-.13, .15, 9)], .022), 'smile', n=60, mat=ink)
        brim = turn([(0, 0), (.92, .04), (.92, .12), (0, .12)], .04, mat=hat)
        crown = mesh(carve(lathe([(0, 0), (.58, 0), (.52, .5), (0, .56)], [0, .05, .16, .1]), ellipsoid(.13, .6, .16).at(0, 0, .58), .1), 'crown', n=100, mat=hat)
        ribbon = turn([(0, .1), (.595, .1), (.58, .26), (0, .26)], .02, mat=band)
        pose({brim, crown, ribbon}, 0, .02, .27, (9, -7, 0))
        coat = st.toy('#4a4296', '#231c55', rough=.45, coat=.2, glow=.35)
        mesh(ellipsoid(.86, .5, .62).at(0, .08, -1.0), 'coat', n=90, mat=coat)
        for side in (1, -1):
            lapel = plate(fillet([(0, 0), (.55, .2), (.62, .62), (.3, .46)], .05), .1, .04, coat)
            lapel.matrix_world = Matrix.Diagonal((side, 1, 1, 1)) @ lapel.matrix_world
            pose([lapel], side * .05, -.47, -.92, (78, 0, 0))
        shirt = plate(fillet([(-.2, .34), (.2, .34), (0, -.2)], .03), .06, .02, st.toy('#ffffff', '#dcd6f5'))
        place(shirt, 0, -.43, -.83, (75, 0, 0))
        place(mesh(ellipsoid(.06, .05, .16), 'tie', n=40, mat=band), 0, -.49, -.82)
    pose(group(build), z=1.06, r=(0, 0, -10))
    return dict(pitch=4, low='#1d1350', high='#7d5be6', scale=2.75, look=(0, 0, 1.03))


def revolver():
    """A fat toy revolver: barrel toward -x, the grip hanging at +x, facing the camera."""
    steel, dark = st.toy('#b9c6ea', '#5f6cae', rough=.18, coat=.8, glow=.4), st.toy('#5a639e', '#2d2f66', rough=.2, coat=.8)
    wood, gold = st.toy('#c8713c', '#7a3a30', rough=.35, coat=.5), st.gold()
    barrel = capsule((-1.25, 0, .36), (.1, 0, .36), .145)
    mesh(carve(melt(barrel, box(1.1, .16, .12, .05).at(-.65, 0, .5), .05), sphere(.1).at(-1.42, 0, .36), .03), 'barrel', n=130, mat=steel)
    mesh(torus(.15, .05).rot(0, 90).at(-1.28, 0, .36), 'muzzle', n=70, mat=gold)
    place(mesh(capsule((0, 0, 0), (0, 0, .06), .05), 'sight', n=30, mat=gold), -1.15, 0, .56)
    frame = melt(box(1.0, .2, .16, .07).at(.38, 0, .62), box(1.0, .2, .14, .06).at(.38, 0, .02), box(.2, .24, .72, .08).at(.86, 0, .33), box(.12, .22, .6, .05).at(-.08, 0, .33), .06)
    mesh(frame, 'frame', n=130, mat=steel)
    drum = carve(lathe([(0, -.34), (.33, -.34), (.33, .34), (0, .34)], .07), capsule((.35, 0, -.1), (.35, 0, 1), .085).ring(6), .04)
    place(mesh(drum, 'drum', n=120, mat=dark), .37, 0, .33, (0, -90, 0))
    place(mesh(melt(capsule((.86, 0, .6), (1.08, 0, .82), .075, .06), capsule((1.08, 0, .82), (1.18, 0, .8), .06), .03), 'hammer', n=60, mat=gold))
    grip = tube([(.9, 0, .2), (1.02, 0, -.08), (1.2, 0, -.42), (1.3, 0, -.62)], [.17, .17, .2, .23], .05).stretch(1, .8, 1)
    mesh(grip, 'grip', n=100, mat=wood)
    for side in (1, -1):
        place(mesh(prism(star(8, .09, .068), .05, .012), 'star', n=50, mat=gold), 1.13, side * .165, -.28, (90, 0, 0))
    mesh(torus(.21, .045).rot(90).at(.46, 0, -.16), 'guard', n=90, mat=steel)
    mesh(tube([(.48, 0, 0), (.5, 0, -.12), (.43, 0, -.23)], .04, .02), 'trigger', n=50, mat=gold)


def table_arena():
    """A revolver floats over the round table."""
    mesh(cyl(1.3, .28, .1), 'table', n=170, mat=st.toy('#e08a4e', '#8a4038', rough=.35, coat=.5))
    mesh(cyl(1.06, .1, .03).at(0, 0, .21), 'felt', n=150, mat=st.toy('#1f9d74', '#1f9d74', rough=.6, coat=.1))
    pose(group(revolver), -.02, -.1, 1.16, (0, 12, -12), .92)
    return dict(pitch=20, low='#3a1230', high='#e0553c', scale=3.15, look=(0, 0, .80))


def wrench(mat):
    body = melt(capsule((0, 0, -.9), (0, 0, .7), .15), sphere(.36).stretch(1, .5, 1).at(0, 0, .88), .12)
    jaw = box(.27, 1, .6, .08).at(.0, 0, 1.2)
    return mesh(carve(carve(body, jaw, .04), capsule((0, -1, -.88), (0, 1, -.88), .06), .03), 'wrench', n=140, mat=mat)


def brush():
    turn([(0, -1.05), (.1, -1.05), (.17, -.3), (.12, .3), (0, .3)], [0, .08, .2, .05, 0], mat=st.toy('#ffb52e', '#f07d12', rough=.25, coat=.7))
    turn([(0, .26), (.16, .26), (.2, .62), (0, .62)], [0, .03, .03, 0], mat=st.toy('#d6def7', '#8a97cc', rough=.2, coat=.7))
    mesh(lathe([(0, .6), (.2, .6), (.25, .86), (.14, 1.1), (0, 1.32)], [0, .02, .14, .12, .03]), 'hair', n=80, mat=st.toy('#ff5d8a', '#e03070', rough=.4))


def tools():
    """A spanner and a brush, crossed."""
    place(wrench(st.toy('#4fd2ee', '#1c7fd0', rough=.2, coat=.8, glow=.4)), 0, .1, 1.02, (0, -40, 0), 1.02)
    pose(group(brush), 0, -.22, 1.0, (0, 40, 0), 1.06)
    return dict(pitch=8, low='#24407f', high='#7fa6e8', scale=2.75, look=(0, 0, .96))


def gamepad():
    """Fits every game that has no cover of its own."""
    shell, dark = st.toy('#fff7ea', '#d8b6f0', rough=.3, coat=.6, glow=.2), st.toy('#4b4a9c', '#2b2866', rough=.3)

    def build():
        lobes = melt(box(1.5, .42, .72, .2), capsule((-.78, 0, .06), (-.98, -.02, -.5), .36, .25), capsule((.78, 0, .06), (.98, -.02, -.5), .36, .25), .22)
        mesh(lobes, 'shell', n=170, mat=shell)
        cross = melt(box(.46, .16, .16, .05), box(.16, .16, .46, .05), .02)
        place(mesh(cross, 'cross', n=80, mat=dark), -.72, -.34, .1)
        for x, z, colour in ((0, .17, '#ffc61f'), (.17, 0, '#ff4d5a'), (0, -.17, '#3fcf6a'), (-.17, 0, '#2fa8ff')):
            mesh(ellipsoid(.092, .07, .092).at(.72 + x, -.36, .1 + z), 'button', n=40, mat=st.toy(colour, None, rough=.18, coat=.9))
        for side in (1, -1):
            mesh(ellipsoid(.17, .1, .17).at(side * .27, -.24, -.24), 'stick', n=50, mat=dark)
            mesh(torus(.12, .035).rot(90).at(side * .27, -.34, -.24), 'rim', n=60, mat=st.toy('#7f7cd8', '#4b4a9c'))
            mesh(capsule((side * .5, .02, .38), (side * .92, .02, .34), .11), 'trigger', n=60, mat=st.toy('#12b5c6', '#0d7fb5', rough=.25))
        place(mesh(prism(star(8, .15, .112), .08, .025), 'star', n=70, mat=st.gold()), 0, -.23, .13, (90, 0, 0))
    pose(group(build), 0, 0, .84, (-14, -9, 14), 1.05)
    return dict(pitch=10, low='#14529c', high='#38c4e8', scale=3.0, look=(0, 0, .78))
