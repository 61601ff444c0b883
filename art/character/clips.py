"""All clips: name, seconds, motion of the body and of the face; 30 keyframes a second."""

import numpy as np
from character import clips_bomb, clips_dance, clips_standing, clips_table
from character.rig import solve
from studio.solids import vec

CLIPS = dict(
    games=clips_table.CLIPS | clips_standing.CLIPS | clips_bomb.CLIPS,
    dance=clips_dance.CLIPS,
)


def bake(which, scale, rise=0.0):
    for name, (length, body, face) in CLIPS[which].items():
        n = int(np.ceil(length * 30 - 1e-6))  # as the game does when it fits a clip to a skin
        t = np.linspace(0, length, n + 1)
        r = [solve(body(x) | {'face': face(x)}) for x in t]
        yield name, t, np.array([a for a, _ in r]), (np.array([b for _, b in r]) + vec(0, rise, 0)) * scale
