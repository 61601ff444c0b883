"""Picture files from arrays: JPEG by Blender, PNG with a palette by own code (Blender's files are four times as large).
"""

import os
import struct
import tempfile
import zlib

import bpy
import numpy as np


def jpeg(a, quality):
    """a: (height, width, 3) from 0 to 1, lowest row first."""
    im = bpy.data.images.new('picture', a.shape[1], a.shape[0])
    im.pixels = np.dstack([np.clip(a, 0, 1), np.ones(a.shape[:2])]).astype('f4').ravel()
    im.file_format = 'JPEG'
    with tempfile.TemporaryDirectory() as folder:
        im.filepath_raw = os.path.join(folder, 'picture.jpg')
        im.save(quality=quality)
        with open(im.filepath_raw, 'rb') as file:
            data = file.read()
    bpy.data.images.remove(im)
    return data


def palette(colours, count, rounds=8):
    """Palette by k-means."""
    sample = colours[np.random.RandomState(1).choice(len(colours), min(len(colours), 9000), False)]
    typical = sample[np.argsort(sample @ [1, 2, 1, 4])][np.linspace(0, len(sample) - 1, count).astype(int)]
    for _ in range(rounds):
        nearest = ((sample[:, None] - typical[None]) ** 2).sum(2).argmin(1)
        used, first = np.unique(nearest, return_inverse=True)
        typical[used] = np.stack([np.bincount(first, sample[:, i]) / np.bincount(first) for i in range(4)], 1)
    return typical


def png(a, count=128):
    """a: (height, width, 4) from 0 to 1, lowest row first."""
    h, w = a.shape[:2]
    flat = np.round(np.clip(a[::-1], 0, 1) * 255).reshape(-1, 4).astype('f4')
    flat[flat[:, 3] < 8] = 0
    typical = palette(flat, count)
    index = np.concatenate(
        [((part[:, None] - typical[None]) ** 2).sum(2).argmin(1) for part in np.array_split(flat, 64)]
    )
    rows = np.concatenate([np.zeros((h, 1), 'u1'), index.reshape(h, w).astype('u1')], 1)
    table = np.round(typical).astype('u1')

    def chunk(kind, data):
        return struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))

    head = chunk(b'IHDR', struct.pack('>IIBBBBB', w, h, 8, 3, 0, 0, 0))
    colours = chunk(b'PLTE', table[:, :3].tobytes()) + chunk(b'tRNS', table[:, 3].tobytes())
    return (
        b'\x89PNG\r\n\x1a\n' + head + colours + chunk(b'IDAT', zlib.compress(rows.tobytes(), 9)) + chunk(b'IEND', b'')
    )
