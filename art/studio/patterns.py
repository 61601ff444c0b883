"""Patterns for painted surfaces: smooth steps, noise and colour mixing."""

import numpy as np


def smooth_step(low, high, value):
    """Smooth step: 0 at `low`, 1 at `high`; `low` may be the larger one."""
    share = np.clip((value - low) / (high - low), 0, 1)
    return share * share * (3 - 2 * share)


def blend(first, second, share):
    """Mixes colours from the first (share 0) to the second (share 1)."""
    return first + (second - first) * np.asarray(share)[..., None]


def grid_noise(x, y, grid):
    """Interpolates smoothly between the values of a square grid, which tiles."""
    count = len(grid)
    column, row = np.floor(x).astype(int), np.floor(y).astype(int)
    right, down = smooth_step(0, 1, x - column), smooth_step(0, 1, y - row)
    at = lambda i, j: grid[i % count, j % count]
    upper = at(column, row) * (1 - right) + at(column + 1, row) * right
    lower = at(column, row + 1) * (1 - right) + at(column + 1, row + 1) * right
    return upper * (1 - down) + lower * down


def noise(x, y, waves, seed=0):
    """Smooth noise from 0 to 1, `waves` to a unit; two rotated layers hide the grid."""
    dice = np.random.RandomState(seed)
    x, y = x * waves, y * waves
    first = grid_noise(x * 0.8 + y * 0.6 + 31.7, y * 0.8 - x * 0.6 + 17.3, dice.rand(64, 64))
    second = grid_noise(x * 0.5 - y * 0.87 + 11.2, y * 0.5 + x * 0.87 + 43.9, dice.rand(64, 64))
    return np.clip(((first + second) / 2 - 0.5) * 1.3 + 0.5, 0, 1)
