"""Runs main(...) of a script in this folder inside Blender, with this folder on the import path:
blender -b --python-exit-code 1 -P art/run.py -- castle/levels.py OUT [name ...]
"""

import importlib
import os
import sys

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
script, *words = sys.argv[sys.argv.index('--') + 1 :]
importlib.import_module(script.removesuffix('.py').replace('/', '.')).main(*words)
