"""Runs a script of this folder in Blender, with all folders here open to its imports:
blender -b --python-exit-code 1 -P art/run.py -- castle/levels.py OUT [name ...]"""

import os
import runpy
import sys

here = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, here)
script, *words = sys.argv[sys.argv.index('--') + 1 :]
sys.argv = [script, '--', *words]
made = runpy.run_path(os.path.join(here, script), run_name='__main__')
if 'main' in made:
    made['main'](*words)
