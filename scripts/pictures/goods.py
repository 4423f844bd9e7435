# Renders the sample goods anew, as small webp files:
#   blender -b -P scripts/pictures/goods.py -- [name ...]
# Every thing is modelled here; nothing comes from outside but the font of the labels (Noto Serif CJK, OFL).
# One unit is 10 cm. Goods stand around the origin, on a ground that bends up behind them.
import math
import os
import random
import shutil
import sys
import tempfile

import bpy
import numpy as np
from mathutils import Euler, Matrix, Vector

folder = 'server/seed/pictures'
font_path = '/usr/share/fonts/opentype/noto/NotoSerifCJK-Bold.ttc'
size = 600
scene = bpy.context.scene


# ---- materials

renamed = {
    'Transmission': 'Transmission Weight',
    'Clearcoat': 'Coat Weight',
    'Clearcoat Roughness': 'Coat Roughness',
    'Subsurface': 'Subsurface Weight',
    'Sheen': 'Sheen Weight',
    'Specular': 'Specular IOR Level',
    'Emission': 'Emission Color',
}


def colour(text):
    """A colour as screens have it, as light has it."""
    parts = [int(text[i : i + 2], 16) / 255 for i in (1, 3, 5)]
    return (*[p / 12.92 if p <= 0.04045 else ((p + 0.055) / 1.055) ** 2.4 for p in parts], 1)


def material(base, rough=0.5, bump=None, **more):
    """`bump` is (scale, strength, detail) of a rough surface; `more` names inputs with _ for blanks."""
    made = bpy.data.materials.new('m')
    made.use_nodes = True
    nodes, links = made.node_tree.nodes, made.node_tree.links
    shader = nodes['Principled BSDF']

    def put(name, value):
        field = name if name in shader.inputs else renamed.get(name)
        if field in shader.inputs:
            shader.inputs[field].default_value = value

    put('Base Color', colour(base))
    put('Roughness', rough)
    for name, value in more.items():
        put(name.replace('_', ' '), colour(value) if isinstance(value, str) else value)
    if bump:
        scale, strength, detail = bump
        noise, bumps = nodes.new('ShaderNodeTexNoise'), nodes.new('ShaderNodeBump')
        place = nodes.new('ShaderNodeTexCoord')
        noise.inputs['Scale'].default_value = scale
        noise.inputs['Detail'].default_value = detail
        bumps.inputs['Strength'].default_value = strength
        bumps.inputs['Distance'].default_value = 0.02
        links.new(place.outputs['Object'], noise.inputs['Vector'])
        links.new(noise.outputs['Fac'], bumps.inputs['Height'])
        links.new(bumps.outputs['Normal'], shader.inputs['Normal'])
    return made


def gold(rough=0.28):
    return material('#d8b26a', rough, Metallic=1.0)


# ---- shapes


def add(name, verts, faces, look, smooth=True, bevel=0, subdivide=0):
    mesh = bpy.data.meshes.new(name)
    mesh.from_pydata([tuple(v) for v in verts], [], faces)
    mesh.update()
    thing = bpy.data.objects.new(name, mesh)
    scene.collection.objects.link(thing)
    mesh.materials.append(look)
    if smooth:
        mesh.polygons.foreach_set('use_smooth', [True] * len(mesh.polygons))
    if bevel:
        edge = thing.modifiers.new('bevel', 'BEVEL')
        edge.width, edge.segments, edge.limit_method = bevel, 4, 'ANGLE'
        mesh.use_auto_smooth = True if hasattr(mesh, 'use_auto_smooth') else None
    if subdivide:
        finer = thing.modifiers.new('fine', 'SUBSURF')
        finer.levels = finer.render_levels = subdivide
    return thing


def curve(points, steps=8):
    """A smooth line through the points (Catmull-Rom). A point given twice is a corner."""
    line = []
    ends = [points[0], *points, points[-1]]
    for a, b, c, d in zip(ends, ends[1:], ends[2:], ends[3:]):
        if b == c:
            continue
        for i in range(steps):
            t = i / steps
            line.append(
                tuple(
                    0.5 * (2 * q + (r - p) * t + (2 * p - 5 * q + 4 * r - s) * t**2 + (3 * q - p - 3 * r + s) * t**3)
                    for p, q, r, s in zip(a, b, c, d)
                )
            )
    return [*line, tuple(points[-1])]


def turned(profile, look, at=(0, 0, 0), sides=96, smooth_line=True):
    """What a lathe makes of a line of (radius, height)."""
    line = curve(profile) if smooth_line else profile
    verts, faces = [], []
    for radius, height in line:
        for i in range(sides):
            angle = 2 * math.pi * i / sides
            verts.append((max(radius, 0.0005) * math.cos(angle), max(radius, 0.0005) * math.sin(angle), height))
    for row in range(len(line) - 1):
        for i in range(sides):
            j = (i + 1) % sides
            faces.append([row * sides + i, row * sides + j, (row + 1) * sides + j, (row + 1) * sides + i])
    thing = add('turned', verts, faces, look)
    thing.location = at
    return thing


def tube(points, radii, look, sides=32, at=(0, 0, 0), flat=1.0):
    """A tube along the points, as thick as the radii; `flat` presses it."""
    line = [Vector(p) for p in curve(points, 10)]
    thick = []
    for i in range(len(line)):
        before, part = divmod(i * (len(radii) - 1) / (len(line) - 1), 1)
        after = min(int(before) + 1, len(radii) - 1)
        thick.append(radii[int(before)] * (1 - part) + radii[after] * part)
    verts, faces = [], []
    way = (line[-1] - line[0]).normalized()
    side = Vector((0, 0, 1)) if abs(way.y) > 0.9 else Vector((0, 1, 0))
    for i, point in enumerate(line):
        along = (line[min(i + 1, len(line) - 1)] - line[max(i - 1, 0)]).normalized()
        up = along.cross(side).normalized()
        across = up.cross(along).normalized()
        for k in range(sides):
            angle = 2 * math.pi * k / sides
            verts.append(point + (across * math.cos(angle) + up * math.sin(angle) * flat) * thick[i])
    for row in range(len(line) - 1):
        for k in range(sides):
            j = (k + 1) % sides
            faces.append([row * sides + k, row * sides + j, (row + 1) * sides + j, (row + 1) * sides + k])
    faces += [list(range(sides)), list(range(len(verts) - sides, len(verts)))]
    thing = add('tube', verts, faces, look)
    thing.location = at
    return thing


def box(width, depth, height, look, at=(0, 0, 0), bevel=0.02, turn=(0, 0, 0)):
    x, y = width / 2, depth / 2
    verts = [(a * x, b * y, c * height) for c in (0, 1) for a, b in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
    faces = [[3, 2, 1, 0], [4, 5, 6, 7], [0, 1, 5, 4], [1, 2, 6, 5], [2, 3, 7, 6], [3, 0, 4, 7]]
    thing = add('box', verts, faces, look, smooth=False, bevel=bevel)
    thing.location = at
    thing.rotation_euler = Euler([math.radians(a) for a in turn])
    return thing


def ball(radius, look, at=(0, 0, 0), press=1.0):
    line = [(radius * math.sin(a), -radius * press * math.cos(a)) for a in [math.pi * i / 48 for i in range(49)]]
    return turned(line, look, at, smooth_line=False)


def words(text, height, look, radius=None, at=(0, 0, 0), upright=True, turn=0, gap=0.95):
    """Chinese characters one below the other, or in a row, on a round body or on a plane that faces the viewer."""
    font = bpy.data.fonts.load(font_path, check_existing=True)
    step = height * gap
    things = []
    for i, character in enumerate(text):
        letter = bpy.data.curves.new('letter', 'FONT')
        letter.body, letter.font, letter.size = character, font, height
        letter.align_x, letter.align_y, letter.resolution_u = 'CENTER', 'CENTER', 6
        holder = bpy.data.objects.new('letter', letter)
        scene.collection.objects.link(holder)
        bpy.context.view_layer.update()
        mesh = bpy.data.meshes.new_from_object(holder)
        bpy.data.objects.remove(holder)
        dx = 0 if upright else (i - (len(text) - 1) / 2) * step
        dz = -(i - (len(text) - 1) / 2) * step if upright else 0
        for vertex in mesh.vertices:
            x, z = vertex.co.x + dx, vertex.co.y + dz
            if radius:
                angle = x / radius - math.pi / 2
                vertex.co = ((radius + 0.004) * math.cos(angle), (radius + 0.004) * math.sin(angle), z)
            else:
                vertex.co = (x, -0.004, z)
        mesh.materials.clear()
        mesh.materials.append(look)
        thing = bpy.data.objects.new('letter', mesh)
        scene.collection.objects.link(thing)
        thing.location = at
        thing.rotation_euler = (0, 0, math.radians(turn))
        things.append(thing)
    return things


def band(radius, low, high, look, span=360, at=(0, 0, 0), turn=0, lift=0.002):
    """A label around a round body; `span` degrees of it, facing the viewer."""
    steps = 96
    verts, faces = [], []
    for i in range(steps + 1):
        angle = math.radians(-90 + span * (i / steps - 0.5))
        for z in (low, high):
            verts.append(((radius + lift) * math.cos(angle), (radius + lift) * math.sin(angle), z))
        if i:
            faces.append([2 * i - 2, 2 * i, 2 * i + 1, 2 * i - 1])
    thing = add('band', verts, faces, look)
    thing.location = at
    thing.rotation_euler = (0, 0, math.radians(turn))
    return thing


def leaves(count, spread, height, looks, length=(0.1, 0.2), width=0.016, at=(0, 0, 0), seed=1):
    """A heap of rolled tea leaves."""
    chance = random.Random(seed)
    for _ in range(count):
        far = spread * math.sqrt(chance.random())
        angle = chance.random() * 2 * math.pi
        top = height * (1 - (far / spread) ** 2)
        long = chance.uniform(*length)
        bend = chance.uniform(-0.25, 0.25) * long
        place = (far * math.cos(angle) + at[0], far * math.sin(angle) + at[1], top * chance.random() ** 0.4 + at[2] + width)
        leaf = tube(
            [(-long / 2, 0, 0), (0, 0, bend), (long / 2, 0, 0)], [width * 0.25, width, width * 0.2], chance.choice(looks), sides=6
        )
        leaf.location = place
        leaf.rotation_euler = (chance.uniform(-0.4, 0.4), chance.uniform(-0.5, 0.5), chance.random() * 6.3)


def lit(at, target, width, power, tint='#ffffff'):
    lamp = bpy.data.lights.new('light', 'AREA')
    lamp.size, lamp.energy, lamp.color = width, power, colour(tint)[:3]
    thing = bpy.data.objects.new('light', lamp)
    scene.collection.objects.link(thing)
    thing.location = at
    thing.rotation_euler = (Vector(target) - Vector(at)).to_track_quat('-Z', 'Y').to_euler()


def studio(ground, look_at=(0, 0, 0.75), distance=6.4, rise=17, lens=85, frame=(size, size)):
    for thing in list(bpy.data.objects):
        bpy.data.objects.remove(thing)
    line = [(-6, 0), (3, 0), (5, 0.25), (6.2, 1.2), (6.8, 3), (7, 8)]
    verts, faces = [], []
    for i, (y, z) in enumerate(curve(line, 10)):
        verts += [(-14, y, z), (14, y, z)]
        if i:
            faces.append([2 * i - 2, 2 * i - 1, 2 * i + 1, 2 * i])
    add('ground', verts, faces, material(ground, 0.9, Specular=0.2))
    lit((-4.5, -3, 6), (0, 0, 0.6), 4.5, 620, '#fff6ea')
    lit((5, -2, 3.2), (0, 0, 0.7), 3, 170, '#eef4ff')
    lit((1.5, 4.5, 5), (0, 0, 1), 2.5, 260)
    camera = bpy.data.objects.new('camera', bpy.data.cameras.new('camera'))
    scene.collection.objects.link(camera)
    angle = math.radians(rise)
    camera.location = Vector(look_at) + Vector((0, -distance * math.cos(angle), distance * math.sin(angle)))
    camera.rotation_euler = (Vector(look_at) - camera.location).to_track_quat('-Z', 'Y').to_euler()
    camera.data.lens = lens
    scene.camera = camera
    scene.render.resolution_x, scene.render.resolution_y = frame


# ---- goods


def tin(body, label, ink, text, at=(0, 0, 0), turn=0, scale=1.0, lid=None):
    """A tin of tea with a label."""
    radius, height = 0.5 * scale, 1.25 * scale
    turned(
        [(0, 0), (0, 0), (radius - 0.03, 0), (radius - 0.03, 0), (radius, 0.03), (radius, 0.03), (radius, height), (radius, height), (0, height)],
        body, at,
    )
    top = lid or gold()
    rim = radius + 0.012
    turned(
        [(rim, height - 0.02), (rim, height - 0.02), (rim, height + 0.24 * scale), (rim, height + 0.24 * scale),
         (rim - 0.035, height + 0.27 * scale), (rim - 0.035, height + 0.27 * scale), (0, height + 0.27 * scale)],
        top, at,
    )
    band(radius, 0.2 * scale, 1.02 * scale, label, 78, at, turn)
    x, y, z = at
    words(text, 0.46 * scale, ink, radius + 0.002, (x, y, z + 0.61 * scale), turn=turn, gap=0.78)


def cup(look, tea, at=(0, 0, 0), scale=1.0, saucer=True):
    s = scale
    x, y, z = at
    if saucer:
        turned([(0, 0.03 * s), (0.3 * s, 0.03 * s), (0.62 * s, 0.12 * s), (0.64 * s, 0.135 * s), (0.62 * s, 0.15 * s), (0.3 * s, 0.07 * s), (0, 0.06 * s)], look, at)
        z += 0.07 * s
    turned(
        [(0, 0.02 * s), (0.18 * s, 0.02 * s), (0.2 * s, 0), (0.22 * s, 0.02 * s), (0.34 * s, 0.16 * s), (0.42 * s, 0.42 * s), (0.45 * s, 0.56 * s),
         (0.435 * s, 0.565 * s), (0.405 * s, 0.42 * s), (0.32 * s, 0.18 * s), (0.2 * s, 0.06 * s), (0, 0.05 * s)],
        look, (x, y, z),
    )
    if tea:
        turned([(0, 0.44 * s), (0, 0.44 * s), (0.408 * s, 0.44 * s)], tea, (x, y, z), smooth_line=False)


def pot(look, at=(0, 0, 0), s=1.0, turn=0):
    parts = [
        turned(
            [(0, 0.03), (0.3, 0.03), (0.36, 0), (0.4, 0.03), (0.66, 0.28), (0.74, 0.56), (0.62, 0.86), (0.42, 1.0), (0.37, 1.015)], look
        ),
        turned([(0.41, 1.0), (0.41, 1.025), (0.38, 1.045), (0.3, 1.1), (0.14, 1.16), (0.07, 1.18), (0.06, 1.22), (0.11, 1.29), (0.1, 1.36), (0, 1.39)], look),
        tube([(0.6, 0, 0.42), (0.86, 0, 0.55), (1.02, 0, 0.8), (1.18, 0, 0.98)], [0.17, 0.115, 0.085, 0.07], look),
        tube([(-0.56, 0, 0.84), (-0.86, 0, 0.98), (-1.08, 0, 0.72), (-0.96, 0, 0.42), (-0.66, 0, 0.34)], [0.06, 0.065, 0.062, 0.055, 0.05], look, flat=0.8),
    ]
    stand = Matrix.Translation(at) @ Matrix.Rotation(math.radians(turn), 4, 'Z') @ Matrix.Scale(s, 4)
    for part in parts:
        part.matrix_world = stand @ part.matrix_world


porcelain = lambda tint='#f7f5ef': material(tint, 0.12, Clearcoat=0.6)
clay = lambda tint='#7a3b26': material(tint, 0.42, (60, 0.25, 6), Specular=0.4)
liquor = lambda tint='#b5651d': material(tint, 0.04, Clearcoat=1.0)


def longjing():
    studio('#dfe5d4', (0.12, 0, 0.68), 6.0)
    tin(material('#1d4d38', 0.35, Clearcoat=0.4), material('#f3ead6', 0.7), material('#23402f', 0.6), '龙井', (-0.1, 0.15, 0), -6)
    turned([(0, 0.02), (0.34, 0.02), (0.46, 0.07), (0.47, 0.085), (0.44, 0.09), (0.3, 0.05), (0, 0.05)], porcelain(), (0.78, -0.62, 0))
    leaves(150, 0.3, 0.14, [material(c, 0.6) for c in ('#7d8f3a', '#93a24a', '#66782e')], (0.13, 0.22), 0.02, (0.78, -0.62, 0.05))


def blacktea():
    studio('#ecd9cd', (0, 0, 0.6), 6.6)
    red = material('#8e1f22', 0.5, (240, 0.12, 2))
    box(1.7, 0.6, 1.16, red, (0.12, 0.4, 0), 0.02, (0, 0, 8))
    box(1.74, 0.64, 0.3, material('#7b171b', 0.5, (240, 0.12, 2)), (0.12, 0.4, 1.0), 0.02, (0, 0, 8))
    box(0.36, 0.66, 1.312, gold(0.35), (0.1, 0.385, 0), 0.004, (0, 0, 8))
    words('红茶', 0.34, material('#5a1114', 0.5), None, (0.148, 0.055, 0.62), turn=8)
    cup(porcelain(), liquor('#8a2f0c'), (-0.62, -0.62, 0), 0.78)


def redpot():
    studio('#e3d8c9', (0.03, 0, 0.66), 6.6)
    pot(clay('#8a4128'), turn=-14)


def whitetea():
    studio('#d8dedf', (0.16, 0, 0.64), 6.0)
    jar = porcelain('#fbfaf5')
    turned([(0, 0.02), (0.3, 0.02), (0.36, 0), (0.42, 0.04), (0.6, 0.36), (0.6, 0.74), (0.44, 1.02), (0.4, 1.1), (0.42, 1.14)], jar, (-0.12, 0.2, 0))
    turned([(0.44, 1.12), (0.45, 1.16), (0.4, 1.2), (0.16, 1.27), (0.06, 1.29), (0.06, 1.33), (0.1, 1.38), (0.09, 1.44), (0, 1.46)], jar, (-0.12, 0.2, 0))
    words('白茶', 0.25, material('#3f4a4c', 0.6), 0.632, (-0.12, 0.2, 0.55), gap=0.85)
    turned([(0, 0.02), (0.34, 0.02), (0.46, 0.07), (0.47, 0.085), (0.44, 0.09), (0.3, 0.05), (0, 0.05)], clay('#4b4440'), (0.76, -0.6, 0))
    leaves(170, 0.31, 0.16, [material(c, 0.75, Sheen=0.6) for c in ('#c9cdb4', '#dcdcca', '#a9b18f')], (0.16, 0.26), 0.024, (0.76, -0.6, 0.05), 3)


def teacup():
    studio('#d5dfe3', (0.08, 0, 0.42), 5.8, 27)
    cup(porcelain(), liquor('#a9551a'), (0, 0, 0), 1.35)
    tube([(0.5, 0, 0.74), (0.84, 0, 0.74), (0.86, 0, 0.42), (0.44, 0, 0.34)], [0.036, 0.042, 0.04, 0.034], porcelain())


def oranges():
    studio('#efe3d0', (0, 0, 0.72), 7.6, 18)
    peel = material('#ea6a0a', 0.38, (46, 0.35, 3), Clearcoat=0.25)
    green, wood = material('#3f7a2b', 0.4, Clearcoat=0.3), material('#6b5a2c', 0.8)
    for x, y, z, r in ((-0.62, 0.05, 0, 0.5), (0.46, 0.22, 0, 0.52), (-0.02, -0.62, 0, 0.46), (-0.08, 0.08, 0.7, 0.47)):
        ball(r, peel, (x, y, z + r * 0.94), 0.94)
        turned([(0, 0.012), (0.035, 0.01), (0.05, 0)], wood, (x, y, z + r * 1.86), smooth_line=False)
    for turn, tilt in ((20, -12), (150, -18)):
        long = 0.52
        verts, faces = [], []
        for i in range(17):
            t = i / 16
            half = 0.13 * math.sin(math.pi * t**0.8)
            for k, side in enumerate((-1, 0, 1)):
                verts.append((t * long, side * half, 0.16 * math.sin(math.pi * t) + abs(side) * half * 0.35))
            if i:
                a = 3 * i
                faces += [[a - 3, a, a + 1, a - 2], [a - 2, a + 1, a + 2, a - 1]]
        leaf = add('leaf', verts, faces, green, subdivide=1)
        leaf.location = (-0.08, 0.08, 1.58)
        leaf.rotation_euler = (0, math.radians(tilt), math.radians(turn))


def honey():
    studio('#efe2c6', (0, 0, 0.66), 5.6)
    glass = material('#ffffff', 0.02, Transmission=1.0, IOR=1.3)
    amber = material('#e08a10', 0.08, Transmission=0.75, IOR=1.4)
    turned([(0, 0.02), (0.46, 0.02), (0.56, 0.08), (0.58, 0.2), (0.58, 0.92), (0.5, 1.06), (0.44, 1.1), (0.44, 1.2), (0.42, 1.2)], glass)
    turned([(0, 0.05), (0.44, 0.05), (0.53, 0.11), (0.55, 0.2), (0.55, 0.86), (0.5, 0.95), (0.5, 0.95), (0, 0.95)], amber)
    turned([(0.47, 1.06), (0.47, 1.06), (0.48, 1.3), (0.48, 1.3), (0.45, 1.33), (0, 1.33)], gold(0.35))
    band(0.58, 0.24, 0.8, material('#fbf5e6', 0.7), 110)
    words('蜂蜜', 0.4, material('#8a5210', 0.6), 0.584, (0, 0, 0.52), upright=False)


def shirt():
    """Lies flat and is seen from above."""
    studio('#7f9ab0', (0, -0.06, 0), 8.0, 89, 98)
    right = [(0, 0.78), (0.2, 0.8), (0.3, 0.9), (0.62, 0.78), (1.12, 0.34), (0.86, 0.06), (0.66, 0.22), (0.64, -0.4), (0.66, -1.0), (0, -1.02)]
    steps = 90
    outline = [Vector((*p, 0)) for p in right]
    def half(y):
        """How far the shirt reaches at a height."""
        best = 0
        for a, b in zip(outline, outline[1:]):
            if min(a.y, b.y) <= y <= max(a.y, b.y) and a.y != b.y:
                best = max(best, a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y))
        return best
    chance = random.Random(4)
    waves = [(chance.uniform(2, 7), chance.uniform(2, 7), chance.uniform(0, 6), chance.uniform(0.008, 0.024)) for _ in range(16)]
    verts, faces = [], []
    for i in range(steps + 1):
        y = -1.02 + 1.92 * i / steps
        wide = half(y)
        for k in range(steps + 1):
            x = wide * (2 * k / steps - 1)
            edge = min(1.0, (wide - abs(x)) * 9, (y + 1.02) * 9 + 0.15)
            folds = sum(h * math.sin(a * x + b * y + c) for a, b, c, h in waves)
            verts.append((x, y, 0.03 + 0.05 * edge**0.5 + folds * edge))
            if i and k:
                n = i * (steps + 1) + k
                faces.append([n - steps - 2, n - steps - 1, n, n - 1])
    cloth = material('#fafaf7', 0.9, (420, 0.15, 1), Sheen=0.4)
    add('shirt', verts, faces, cloth)
    tube([(-0.24, 0.86, 0.1), (-0.14, 0.72, 0.12), (0, 0.67, 0.12), (0.14, 0.72, 0.12), (0.24, 0.86, 0.1)], [0.036] * 5, material('#e9ebea', 0.9, (420, 0.15, 1)), flat=0.5)


def chair():
    studio('#e6ddd0', (0, 0.05, 0.93), 7.2, 14)
    wood, cloth = material('#b98a58', 0.45, (14, 0.2, 8)), material('#6f8581', 0.95, (220, 0.5, 2), Sheen=0.5)
    turn = math.radians(28)
    parts = [
        tube([(x * 0.46, y * 0.42, 0.0), (x * 0.38, y * 0.34, 0.86)], [0.035, 0.055], wood) for x in (-1, 1) for y in (-1, 1)
    ]
    seat = box(1.06, 1.0, 0.16, cloth, (0, 0, 0.86), 0.07)
    back = box(1.02, 0.13, 0.78, cloth, (0, 0.5, 1.12), 0.06, (-10, 0, 0))
    for part in (*parts, seat, back):
        part.matrix_world = Matrix.Rotation(turn, 4, 'Z') @ (part.matrix_world if part in parts else Matrix.LocRotScale(part.location, part.rotation_euler, None))


def lamp():
    studio('#ddd3c6', (0, 0, 0.87), 6.6, 12)
    turned([(0, 0), (0, 0), (0.36, 0), (0.36, 0), (0.38, 0.03), (0.36, 0.06), (0.06, 0.09), (0.03, 0.14), (0.028, 1.2)], gold(0.25))
    shade = material('#f6ead2', 0.9, (200, 0.2, 1), Emission='#ffd9a0', Emission_Strength=0.55)
    turned([(0.58, 1.0), (0.58, 1.0), (0.4, 1.72), (0.4, 1.72), (0.39, 1.72), (0.57, 1.0)], shade, smooth_line=False)


def notebook():
    studio('#dbe0d9', (0, 0, 0.2), 6.0, 40)
    for place, (tint, z, turn) in enumerate((('#2f4858', 0, 14), ('#c8553d', 0.17, -8))):
        angle = math.radians(turn)
        box(1.1, 1.5, 0.12, material('#f7f3e8', 0.9), (0.012, 0, z + 0.02), 0.004, (0, 0, turn))
        for low in (z, z + 0.135):
            box(1.16, 1.56, 0.022, material(tint, 0.55, (160, 0.3, 3)), (0, 0, low), 0.01, (0, 0, turn))
        strap = 0.44
        box(0.05, 1.575, 0.165, material('#1f2a30', 0.7), (strap * math.cos(angle), strap * math.sin(angle), z - 0.004), 0.004, (0, 0, turn))


def headphones():
    studio('#d9dbe0', (0, 0, 0.84), 6.8, 10)
    shell, soft, steel = material('#2b2e34', 0.35, Clearcoat=0.3), material('#17181b', 0.8), material('#b9bcc2', 0.25, Metallic=1.0)
    tube([(-0.72, 0, 0.62), (-0.7, 0, 1.1), (-0.4, 0, 1.5), (0, 0, 1.62), (0.4, 0, 1.5), (0.7, 0, 1.1), (0.72, 0, 0.62)], [0.035, 0.05, 0.075, 0.08, 0.075, 0.05, 0.035], shell, flat=0.6)
    for side in (-1, 1):
        for radius, deep, look, out in ((0.42, 0.24, shell, 0.04), (0.4, 0.22, soft, -0.12), (0.2, 0.03, steel, 0.265)):
            part = turned([(0, 0), (radius * 0.7, 0), (radius, deep * 0.35), (radius, deep * 0.65), (radius * 0.7, deep), (0, deep)], look)
            part.rotation_euler = (0, math.radians(90 * side), 0)
            part.location = (side * (0.66 + out), 0, 0.48)


def plant():
    studio('#dfe5dc', (0, 0, 0.95), 7.4, 12)
    turned([(0, 0), (0, 0), (0.36, 0), (0.36, 0), (0.4, 0.04), (0.5, 0.62), (0.5, 0.66), (0.46, 0.66), (0.44, 0.58), (0, 0.56)], clay('#c57f5c'))
    chance = random.Random(8)
    for i in range(13):
        angle, far, tall = i * 2.4, 0.05 + 0.02 * i, chance.uniform(0.95, 1.5) - 0.02 * i
        lean = 0.12 + 0.025 * i
        verts, faces = [], []
        for k in range(21):
            t = k / 20
            wide = 0.1 * min(1, (0.35 + 2.4 * t)) * (1 - t**5) ** 0.6
            out = far + lean * t**1.6
            for side in (-1, 0, 1):
                verts.append((out + abs(side) * wide * 0.3, side * wide, 0.56 + tall * t))
            if k:
                a = 3 * k
                faces += [[a - 3, a, a + 1, a - 2], [a - 2, a + 1, a + 2, a - 1]]
        leaf = add('leaf', verts, faces, material(chance.choice(('#3d6b45', '#4d7d4f', '#335c3d')), 0.4, (9, 0.4, 2), Clearcoat=0.2), subdivide=1)
        leaf.rotation_euler = (0, 0, angle)


def backpack():
    studio('#d8dde4', (0, 0, 0.84), 7.0, 10)
    cloth, dark = material('#41566b', 0.85, (260, 0.35, 2), Sheen=0.3), material('#2c3a49', 0.85, (260, 0.35, 2))
    box(1.15, 0.56, 1.56, cloth, (0, 0.1, 0), 0.22, (0, 0, 14))
    box(0.92, 0.24, 0.72, cloth, (0.075, -0.24, 0.1), 0.1, (0, 0, 14))
    box(0.8, 0.02, 0.025, gold(0.3), (0.107, -0.365, 0.68), 0.006, (0, 0, 14))
    box(0.24, 0.02, 0.14, material('#b07a48', 0.6), (0.107, -0.365, 0.36), 0.01, (0, 0, 14))
    tube([(-0.16, 0.1, 1.5), (-0.12, 0.1, 1.72), (0.12, 0.1, 1.72), (0.16, 0.1, 1.5)], [0.035] * 4, dark)


def battery():
    studio('#d9dce2', (0.05, 0, 0.52), 6.2, 24)
    body = material('#2d3c4a', 0.32, Clearcoat=0.3)
    box(0.78, 0.2, 1.42, body, (-0.1, 0.1, 0), 0.09, (-14, 0, 18))
    for i in range(4):
        ball(0.018, material('#2fb56a' if i < 3 else '#c7cbd0', 0.4, Emission='#2fb56a', Emission_Strength=1.5 if i < 3 else 0), (0.03 + 0.08 * i, -0.085 + 0.026 * i, 0.32))
    tube([(0.5, -0.35, 0.03), (0.2, -0.66, 0.03), (-0.4, -0.6, 0.03), (-0.5, -0.35, 0.03), (-0.1, -0.3, 0.03), (0.28, -0.48, 0.04), (0.7, -0.7, 0.03)], [0.022] * 7, material('#d9dbdf', 0.5))


def tools():
    studio('#dfd6c6', (0.05, -0.1, 0), 8.0, 89, 88)
    steel, wood, grip = material('#a9adb3', 0.3, Metallic=1.0), material('#c08a4f', 0.5, (12, 0.2, 8)), material('#c8322b', 0.4, Clearcoat=0.3)
    tube([(-0.5, -1.0, 0.1), (-0.5, -0.2, 0.1), (-0.5, 0.55, 0.1)], [0.1, 0.075, 0.065], wood)
    box(0.72, 0.2, 0.2, steel, (-0.5, 0.62, 0.0), 0.04)
    tube([(-0.14, 0.62, 0.1), (-0.06, 0.62, 0.1)], [0.13, 0.13], steel)
    tube([(0.12, -1.0, 0.1), (0.12, -0.9, 0.1), (0.12, -0.5, 0.1), (0.12, -0.3, 0.1)], [0.07, 0.11, 0.1, 0.06], grip)
    tube([(0.12, -0.3, 0.1), (0.12, 0.7, 0.1)], [0.034, 0.034], steel)
    box(0.13, 0.9, 0.07, steel, (0.66, -0.05, 0.03), 0.02)
    for y, turn in ((0.56, 0), (-0.66, 180)):
        ring = tube([(0.2 * math.cos(math.radians(a)), 0.2 * math.sin(math.radians(a)), 0.07) for a in range(125, 416, 29)], [0.055] * 11, steel)
        ring.location = (0.66, y, 0)
        ring.rotation_euler = (0, 0, math.radians(turn))


def teaset():
    """Wide: for the top of a shop."""
    studio('#dfe4d8', (0.1, 0, 0.62), 9.2, 15, 70, (960, 540))
    pot(clay('#8a4128'), (-1.1, 0.2, 0), 0.95, -14)
    cup(porcelain(), liquor('#a9551a'), (0.5, -0.5, 0), 0.72)
    cup(porcelain(), liquor('#a9551a'), (1.5, -0.35, 0), 0.72)
    tin(material('#1d4d38', 0.35, Clearcoat=0.4), material('#f3ead6', 0.7), material('#23402f', 0.6), '龙井', (1.15, 0.75, 0), 8, 0.95)


def harvest():
    """Wide: for the top of a shop."""
    studio('#ead9cf', (0, 0, 0.62), 9.2, 15, 70, (960, 540))
    red = material('#8e1f22', 0.5, (240, 0.12, 2))
    box(1.5, 0.6, 1.0, red, (-1.3, 0.4, 0), 0.02, (0, 0, 12))
    box(0.32, 0.62, 1.006, gold(0.35), (-1.3, 0.4, 0), 0.004, (0, 0, 12))
    tin(material('#6d1a1c', 0.35, Clearcoat=0.4), material('#f3ead6', 0.7), material('#5a1114', 0.6), '红茶', (0.35, 0.3, 0), 0, 0.9)
    cup(porcelain(), liquor('#8a2f0c'), (1.45, -0.25, 0), 0.85)
    leaves(110, 0.42, 0.1, [material(c, 0.6) for c in ('#2c1b14', '#3a241a', '#8a5a2a')], (0.12, 0.2), 0.02, (-0.3, -0.75, 0), 5)


goods = {
    '01': longjing, '02': teacup, '03': chair, '04': lamp, '05': oranges, '06': notebook, '07': headphones, '08': plant,
    '09': backpack, '10': battery, '11': honey, '12': shirt, '13': blacktea, '14': whitetea, '15': redpot, '16': tools,
    'ad-1': teaset, 'ad-2': harvest,
}

def shifted(picture, dx, dy):
    """The picture moved by some pixels, its edges drawn out."""
    height, width = picture.shape[:2]
    rows = np.clip(np.arange(height) + dy, 0, height - 1)
    return picture[rows][:, np.clip(np.arange(width) + dx, 0, width - 1)]


def calmed(light, *guides, reach=6):
    """Takes the grain out: each pixel becomes the mean of those around it that belong to the same surface in the same light."""
    tone = np.log1p(light)
    tone = sum(shifted(tone, x, y) for x in (-1, 0, 1) for y in (-1, 0, 1)) / 9
    total, weights = np.zeros_like(light), np.zeros(light.shape[:2])
    for dx in range(-reach, reach + 1):
        for dy in range(-reach, reach + 1):
            far = (dx * dx + dy * dy) / (reach * reach / 2)
            unlike = ((shifted(tone, dx, dy) - tone) ** 2).sum(2) / 0.004
            for guide, strict in guides:
                unlike = unlike + ((shifted(guide, dx, dy) - guide) ** 2).sum(2) / strict
            weight = np.exp(-far - unlike)
            total += shifted(light, dx, dy) * weight[..., None]
            weights += weight
    return total / weights[..., None]


def rendered(path):
    """Renders what stands in the studio, without grain, to a file."""
    folder = tempfile.mkdtemp()
    scene.use_nodes = True
    tree = scene.node_tree
    tree.nodes.clear()
    layers, files = tree.nodes.new('CompositorNodeRLayers'), tree.nodes.new('CompositorNodeOutputFile')
    files.base_path, files.format.file_format, files.format.color_depth = folder, 'OPEN_EXR', '32'
    files.file_slots.clear()
    passes = ['Image', 'Normal', 'DiffCol']
    for name in passes:
        files.file_slots.new(name)
        tree.links.new(layers.outputs[name], files.inputs[name])
    bpy.ops.render.render()
    scene.use_nodes = False

    def pixels(name):
        image = bpy.data.images.load(f'{folder}/{name}{scene.frame_current:04d}.exr')
        image.colorspace_settings.name = 'Non-Color'
        return np.array(image.pixels[:], np.float32).reshape(image.size[1], image.size[0], -1)[..., :3]

    light, normal, look = (pixels(name) for name in passes)
    calm = calmed(light, (normal, 0.02), (look, 0.004))
    width, height = light.shape[1], light.shape[0]
    image = bpy.data.images.new('calm', width, height, float_buffer=True)
    image.pixels = np.dstack([calm, np.ones((height, width))]).astype(np.float32).ravel()
    image.save_render(path, scene=scene)
    shutil.rmtree(folder)


scene.render.engine = 'CYCLES'
scene.cycles.samples = int(os.environ.get('SAMPLES', 64))
scene.cycles.use_denoising = False
scene.cycles.max_bounces = 8
scene.cycles.sample_clamp_indirect = 4
scene.view_layers[0].use_pass_normal = True
scene.view_layers[0].use_pass_diffuse_color = True
scene.view_settings.view_transform = 'Filmic'
scene.view_settings.look = 'High Contrast'
scene.view_settings.exposure = 0.18
scene.render.image_settings.file_format = 'WEBP'
scene.render.image_settings.color_mode = 'RGB'
scene.render.image_settings.quality = 82
world = bpy.data.worlds.new('world')
world.use_nodes = True
world.node_tree.nodes['Background'].inputs['Color'].default_value = (1, 1, 1, 1)
world.node_tree.nodes['Background'].inputs['Strength'].default_value = 0.32
scene.world = world

chosen = sys.argv[sys.argv.index('--') + 1 :] if '--' in sys.argv else []
for name, make in goods.items():
    if chosen and name not in chosen:
        continue
    make()
    rendered(os.path.abspath(f'{os.environ.get("OUT", folder)}/goods-{name}.webp'))
