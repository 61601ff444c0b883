"""The shop's own pictures.
blender -b -P art/run.py -- shop/pictures.py [out folder] [gems-1 ... gems-6 | gift | shine | banner | stage]
"""

import numpy as np
from app.hall import courtyard, lit_lantern
from castle.masonry import MATERIALS, panel
from studio import finishing, materials, scene
from studio.gems import CYAN, VIOLET, brilliant
from studio.meshes import mesh
from studio.objects import group, place, pose
from studio.outlines import arch, star
from studio.shapes import cylinder, prism, torus

from shop import treasure

# what a pack shows, and the empty border round it: small packs look small
PACKS = (
    (treasure.handful, 0.13),
    (treasure.pouch, 0.09),
    (treasure.bowl, 0.06),
    (treasure.chest, 0.04),
    (treasure.laden_cart, 0.02),
    (treasure.vault, 0.01),
)


def thing(build, path, margin, yaw=-16, pitch=20):
    scene.begin(128)
    build()
    scene.lights(yaw=yaw)
    scene.shadow_ground(6)
    scene.camera(pitch=pitch, yaw=yaw, margin=margin, size=320)
    scene.shoot(path, 320, finish=finishing.trim_shadow())


def shine(path):
    """Soft rays that fade towards the edge: they look the same whichever way they are turned."""
    scene.begin()
    size = 832
    y, x = (np.mgrid[0:size, 0:size].astype(np.float32) + 0.5) / size * 2 - 1
    away, angle = np.hypot(x, y), np.arctan2(y, x)
    wide = np.clip(0.5 + 1.6 * np.cos(angle * 10), 0, 1)
    narrow = np.clip(0.3 + 1.5 * np.cos(angle * 10 + np.pi), 0, 1) * 0.45
    smooth = lambda share: share * share * (3 - 2 * share)
    rays = smooth(np.maximum(wide, narrow)) * smooth(np.clip(1.4 * (1 - away), 0, 1)) * 0.92
    heart = np.exp(-((away / 0.3) ** 2)) * 0.9
    alpha = 1 - (1 - rays) * (1 - heart)
    warm = np.clip(away / 0.65, 0, 1)[..., None]
    colours = finishing.screen('#fff6c8') * (1 - warm) + finishing.screen('#ffa41c') * warm
    scene.save(np.concatenate([colours, alpha[..., None]], 2), path)


def banner_ground(picture):
    """Night blue that grows lighter behind the crown, with a pale star."""
    height, width = picture.shape[:2]
    y, x = np.mgrid[0:height, 0:width].astype(np.float32)
    x, y = (x - width * 0.2) / height, y / height - 0.5
    away = np.hypot(x, y)
    share = np.exp(-((away / 0.95) ** 2))[..., None]
    ground = finishing.screen('#3a2a9c') * (1 - share) + finishing.screen('#8f6bff') * share
    ground = ground * (1.08 - 0.3 * (y + 0.5))[..., None]
    ground = ground + (1 - ground) * 0.25 * finishing.soft_star(x, y, 0.5)[..., None]
    alpha = picture[..., 3:]
    return np.concatenate([picture[..., :3] * alpha + ground * (1 - alpha), np.ones_like(alpha)], 2)


def banner(path):
    """Crown and gems in the left third; the rest stays calm for text and a button."""
    scene.begin(128)
    treasure.cushion()
    pose(group(treasure.crown), 0.04, 0.1, 0.77, (-9, -7, 8), 0.98)
    for x, y, size, colours in (
        (-2.15, -0.3, 0.5, CYAN),
        (-1.3, -1.5, 0.32, VIOLET),
        (1.4, -1.5, 0.36, CYAN),
        (-2.45, 1.3, 0.34, treasure.ROSE),
    ):
        place(brilliant(size, colours), x, y, size * 0.75, (-42, 9 * x, 40 * x))
    scene.lights(center=(0, 0, 0.9), radius=2)
    scene.shadow_ground(9)
    scene.camera(pitch=11, yaw=0, look=(4.0, 0, 1.02), scale=13.4)
    scene.shoot(path, (1590, 400), finish=banner_ground, oversample=2)


def niche():
    """One large arch with a curtain of light behind whoever stands on the podium."""
    for width, height, depth, name in ((5.4, 5.9, -0.28, 'gold'), (5.1, 5.7, -0.33, 'tile'), (4.5, 5.3, -0.4, 'niche')):
        panel(arch(width, height, 0.5), 0.2, 0.07, name, 0, depth, cells=170)
    for side in (-1, 1):
        panel(arch(2.3, 4.4, 0.6), 0.2, 0.06, 'tile', side * 4.3, -0.32, cells=120)
        panel(arch(1.9, 4.1, 0.6), 0.2, 0.05, 'niche', side * 4.3, -0.38, cells=120)
        lit_lantern(side * 2.75, -0.9, 4.3, 0.9)


def stage_light(picture):
    """A soft spot from above and darker corners."""
    height, width = picture.shape[:2]
    y, x = np.mgrid[0:height, 0:width].astype(np.float32)
    x, y = (x - width / 2) / height, y / height
    spot = np.exp(-((x / (0.16 + 0.34 * y)) ** 2) * 1.6) * (0.55 - 0.2 * y)
    edge = np.clip(np.abs(x) - 0.36, 0, 1) * 0.7
    colours = np.clip(picture[..., :3], 0, 1) * (1 - edge)[..., None]
    colours = 1 - (1 - colours) * (1 - spot[..., None] * finishing.screen('#8fc4ff') * 0.8)
    return np.concatenate([colours, np.ones_like(picture[..., 3:])], 2)


def stage(path):
    scene.begin(128)
    courtyard(niche)
    wood = materials.toy('#6d7ff0', '#4a45c0', rough=0.3, coat=0.5)
    place(mesh(cylinder(2.75, 0.34, 0.1), 'podium', cells=190, material=wood), 0, -3.6, 0)
    place(mesh(torus(2.7, 0.09), 'rim', cells=190, material=MATERIALS['gold']), 0, -3.6, 0.3)
    for radius, height, name in ((1.9, 0.35, 'gold'), (1.78, 0.358, 'inlay')):
        place(
            mesh(prism(star(8, radius, radius * 0.765), 0.03, 0.01), 'star', 160, material=MATERIALS[name]),
            0,
            -3.6,
            height,
        )
    scene.lights(center=(0, -2.4, 2.2), radius=4.4, key=0.5, rim=0.2, fill=0.9)
    scene.camera(pitch=10, yaw=0, lens=70, look=(0, -2, 2.45), scale=8.8)
    scene.shoot(path, (1344, 900), finish=stage_light)


def main(out, *names):
    pictures = {f'gems-{i + 1}': (thing, build, margin) for i, (build, margin) in enumerate(PACKS)}
    pictures.update(gift=(thing, treasure.gift, 0.02), shine=(shine,), banner=(banner,), stage=(stage,))
    for name in names or pictures:
        make, *details = pictures[name]
        path = f'{out}/shop-{name}.png'
        if details:
            make(details[0], path, details[1])
        else:
            make(path)
