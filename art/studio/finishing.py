"""Post-processing of renders: denoising, tone mapping, shadows, backgrounds. Pictures are arrays (height, width,
channels), top row first."""

import math

import numpy as np


def screen(colour):
    """'#rrggbb' -> sRGB values from 0 to 1."""
    return np.array([int(colour[i : i + 2], 16) / 255 for i in (1, 3, 5)], np.float32)


def denoise(picture, normals, colours, grain=0.022, reach=5):
    """Non-local means, guided by normals and surface colours: removes render noise, keeps edges and highlights."""
    height, width = picture.shape[:2]
    total = np.zeros_like(picture)
    weights = np.zeros((height, width), np.float32)
    rim = reach + 1
    padded = lambda a: np.pad(a, ((rim, rim), (rim, rim), (0, 0)), mode='edge')
    normals, colours = normals[..., :3], colours[..., :3]
    even, wide = padded(np.sqrt(np.clip(picture, 0, 4))), padded(picture)
    wide_normals, wide_colours = padded(normals), padded(colours)
    here = even[rim - 1 : rim + height + 1, rim - 1 : rim + width + 1]
    for down in range(-reach, reach + 1):
        for right in range(-reach, reach + 1):
            if down * down + right * right > reach * reach + 1:
                continue
            y, x = rim + down, rim + right
            window = np.s_[y : y + height, x : x + width]
            unlike = ((even[y - 1 : y + height + 1, x - 1 : x + width + 1] - here) ** 2).mean(2)
            unlike = unlike[:-2] + unlike[1:-1] + unlike[2:]
            unlike = (unlike[:, :-2] + unlike[:, 1:-1] + unlike[:, 2:]) / 9
            edge = ((wide_normals[window] - normals) ** 2).sum(2) / 0.02
            edge = edge + ((wide_colours[window] - colours) ** 2).sum(2) / 0.004
            weight = np.exp(-np.maximum(unlike - 2 * grain**2, 0) / (grain**2 * 0.8) - edge)
            total += wide[window] * weight[..., None]
            weights += weight
    return total / weights[..., None]


def tone(colours, exposure=1.0, saturation=1.06):
    """Tone mapping from linear light to sRGB. A soft shoulder on the brightest channel preserves the hue."""
    colours = np.maximum(colours, 0) * exposure
    grey = (colours @ np.array([0.21, 0.72, 0.07], np.float32))[..., None]
    colours = np.maximum(grey + (colours - grey) * saturation, 0)
    brightest = np.maximum(colours.max(-1), 1e-6)
    knee = 0.62
    soft = np.where(brightest > knee, knee + (1 - knee) * (1 - np.exp(-(brightest - knee) / (1 - knee))), brightest)
    colours = colours * (soft / brightest)[..., None]
    white = np.clip((brightest - 1) / 3, 0, 1)[..., None] * 0.6  # strong lights may go white
    colours = colours + (soft[..., None] - colours) * white
    return np.where(colours <= 0.0031308, colours * 12.92, 1.055 * np.power(np.maximum(colours, 1e-8), 1 / 2.4) - 0.055)


def blur(picture, radius):
    """Soft blur by three box passes."""
    reach = max(1, int(radius))
    for _ in range(3):
        for axis in (0, 1):
            rims = [(reach + 1, reach) if i == axis else (0, 0) for i in range(picture.ndim)]
            sums = np.cumsum(np.pad(picture, rims, mode='edge'), axis, dtype=np.float64)
            count, width = picture.shape[axis], 2 * reach + 1
            box = np.take(sums, range(width, width + count), axis) - np.take(sums, range(count), axis)
            picture = (box / width).astype(np.float32)
    return picture


# ---------------------------------------------------------------- steps for scene.shoot(finish=...)
def trim_shadow(cut=0.10, strength=0.85, border=0.13):
    """For small sprites: keeps the near part of the shadow, removes the faint wide part, and fades it before the
    picture's edge."""
    tint = screen('#1b1440')

    def finish(picture):
        height, width = picture.shape[:2]
        y, x = np.mgrid[0:height, 0:width] + 0.5
        fade = np.minimum(np.minimum(x, width - x) / width, np.minimum(y, height - y) / height)
        fade = np.clip(fade / border, 0, 1)
        alpha = picture[..., 3]
        # Edge pixels blend subject and shadow: the brightest neighbour has the subject's colour.
        seen = picture[..., :3] * alpha[..., None]
        wide = np.pad(seen, ((1, 1), (1, 1), (0, 0)))
        near = np.stack([wide[i : i + height, j : j + width] for i in range(3) for j in range(3)])
        own = np.take_along_axis(near, near.max(-1).argmax(0)[None, ..., None], 0)[0]
        cover = np.clip(seen.max(-1) / np.maximum(own.max(-1), 0.02), 0, 1)
        cover = np.where(alpha > 0.995, 1, np.minimum(cover, alpha))
        shadow = np.clip((alpha - cover) / np.maximum(1 - cover, 1e-3), 0, 1)
        shadow = np.clip((shadow - cut) / (1 - cut), 0, 1) * strength * fade * fade * (3 - 2 * fade) * (1 - cover)
        result = (cover + shadow)[..., None]
        colours = np.where((cover > 0.995)[..., None], picture[..., :3], own)
        colours = colours * cover[..., None] + tint * shadow[..., None]
        return np.concatenate([colours / np.maximum(result, 1e-4), result], 2)

    return finish


def star_outline(x, y, size):
    """Distance to an eight-pointed star: two squares, one rotated by 45 degrees."""

    def square(angle):
        cos, sin = math.cos(angle), math.sin(angle)
        return np.maximum(np.abs(x * cos - y * sin), np.abs(x * sin + y * cos)) - size

    return np.minimum(square(0), square(math.pi / 4))


def soft_star(x, y, size):
    """Light in the shape of this star: 1 in the middle, 0 from its edge on. For stars that are partly covered or larger
    than the picture, where a sharp edge would look cut off."""
    share = np.clip(-star_outline(x, y, size) / (0.4 * size), 0, 1)
    return share * share * (3 - 2 * share)


def stage(low, high, star=0.10, glow=0.35, bloom=0.0, center=(0.5, 0.47)):
    """For covers: opaque background of two colours with a light spot and a large pale star behind the subject."""
    low, high = screen(low), screen(high)

    def finish(picture):
        height, width = picture.shape[:2]
        y, x = np.mgrid[0:height, 0:width].astype(np.float32)
        x, y = x / width - center[0], y / height - center[1]
        away = np.hypot(x, y)
        share = np.clip(away / 0.72, 0, 1)
        share = (share * share * (3 - 2 * share))[..., None]
        ground = high * (1 - share) + low * share
        for size, strength in ((0.335, star), (0.27, star * 0.8)):
            inside = np.clip(0.5 - star_outline(x, y, size) * width, 0, 1)[..., None]
            ground = ground + (1 - ground) * inside * strength
        ground = ground + (1 - ground) * (glow * np.exp(-((away / 0.22) ** 2)))[..., None]
        alpha = picture[..., 3:]
        result = picture[..., :3] * alpha + ground * (1 - alpha)
        if bloom:
            hot = np.clip((picture[..., :3].max(2, keepdims=True) - 0.93) / 0.07, 0, 1) * picture[..., :3] * alpha
            halo = np.clip(bloom * (blur(hot, width / 60) + blur(hot, width / 18)), 0, 1)
            result = 1 - (1 - np.clip(result, 0, 1)) * (1 - halo)
        return np.concatenate([result, np.ones_like(alpha)], 2)

    return finish
