#pragma once

// Shader sources. Lighting is computed in linear color.
namespace Shaders {
constexpr const char* Head = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2DShadow;
// Within 1 / 255 of pow(c, 2.2), and cheaper.
vec3 Linear(vec3 c) { return c * c * (.5105 + c * (1.2593 + c * (.5788 * c - 1.3453))); }
)";

constexpr const char* Solid = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 baked; // occlusion, gloss, glow, whether it's never cut open
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
layout(location = 7) in vec4 tint;
layout(location = 8) in vec4 rim;
layout(location = 9) in vec4 misc; // light set, glow, packed outline color
uniform mat4 viewProjection;
uniform vec3 eye;
uniform float ink; // outline width per unit of distance; 0 when the mesh itself is drawn
uniform float ahead; // units that the outline is moved toward the eye
uniform mat4 shadowMatrix;
out vec3 vPosition;
out vec3 vShade;
out vec3 vNormal;
out vec3 vAlbedo;
out vec4 vBaked;
out vec4 vRim;
flat out int vLight;
flat out vec4 vInk;
void main() {
    mat3 turn = mat3(vec3(row0.x, row1.x, row2.x), vec3(row0.y, row1.y, row2.y), vec3(row0.z, row1.z, row2.z));
    vec3 size = vec3(dot(turn[0], turn[0]), dot(turn[1], turn[1]), dot(turn[2], turn[2]));
    vNormal = normalize(turn * (normal / max(size, 1e-8)));
    vPosition = turn * position + vec3(row0.w, row1.w, row2.w);
    float line = ink * distance(vPosition, eye);
    vPosition += vNormal * line;
    vAlbedo = Linear(color.rgb * tint.rgb);
    vBaked = vec4(baked.xy, baked.z + misc.y, baked.w);
    vRim = vec4(Linear(rim.rgb), rim.a);
    vLight = int(misc.x);
    float code = misc.z - 1.;
    vInk = code < 0. ? vec4(0.) : vec4(Linear(vec3(floor(code / 65536.), mod(floor(code / 256.), 256.), mod(code, 256.)) / 255.), 1.);
    vShade = (shadowMatrix * vec4(vPosition + vNormal * .045, 1.)).xyz;
    gl_Position = viewProjection * vec4(vPosition, 1.);
    if (ink > 0.) { // slightly nearer, or the ground would hide the outlines of objects on it
        vec4 nearer = viewProjection * vec4(vPosition + normalize(eye - vPosition) * (line * 1.5 + ahead), 1.);
        gl_Position.z = nearer.z / nearer.w * gl_Position.w;
    }
}
)";

constexpr const char* Light = R"(
uniform vec3 eye;
uniform vec3 toSun;
uniform vec3 sun[2];
uniform vec3 above[2];
uniform vec3 below[2];
uniform vec3 fog;
uniform vec2 fogRange;
uniform vec3 focus;
uniform vec2 pictureSize;
in vec3 vShade;
uniform sampler2DShadow shadowMap;
uniform vec4 shaded; // the part of the shadow map in use: left, lower, right, upper edge
uniform float shadowStrength;
out vec4 result;

#ifdef SHADELESS
float Shadow() { return 1.; }
#else
float Shadow() {
    vec3 s = vShade;
    if (s.x < shaded.x || s.y < shaded.y || s.x > shaded.z || s.y > shaded.w || s.z > 1.) return 1.;
    float z = s.z - .0006;
#ifdef ONE_LOOK
    float lit = texture(shadowMap, vec3(s.xy, z));
#else
    // The mean of 3 x 3 filtered samples, one texel apart. They overlap, so four samples between the texels give the same.
    float size = float(textureSize(shadowMap, 0).x);
    vec2 at = s.xy * size - .5, part = fract(at), a = 2. - part, b = 1. + part;
    vec2 low = (at - part - .5 + 1. / a) / size, high = (at - part + 1.5 + part / b) / size;
    float lit = (a.y * (a.x * texture(shadowMap, vec3(low, z)) + b.x * texture(shadowMap, vec3(high.x, low.y, z)))
               + b.y * (a.x * texture(shadowMap, vec3(low.x, high.y, z)) + b.x * texture(shadowMap, vec3(high, z)))) / 9.;
#endif
    return mix(1., lit, shadowStrength);
}
#endif

vec3 Finish(vec3 c, vec3 p) {
    c = mix(c, fog, smoothstep(fogRange.x, fogRange.y, distance(p.xz, focus.xz)));
    c += .35 * max(max(c.r, max(c.g, c.b)) - 1., 0.);
    vec2 q = gl_FragCoord.xy / pictureSize - .5;
    c = clamp(c, 0., 1.);
    vec3 root = sqrt(c);
    return (1.008 * root + .07 * sqrt(root) - .08 * c) * (1. - .45 * dot(q, q)); // nearly pow(c, 1. / 2.2), and cheaper
}
)";

constexpr const char* SolidFragment = R"(
in vec3 vPosition;
in vec3 vNormal;
in vec3 vAlbedo;
in vec4 vBaked;
in vec4 vRim;
flat in int vLight;
#ifdef OPENED
uniform vec3 subject;
uniform vec3 opening; // center and radius, in pixels
#endif
void main() {
#ifdef OPENED
    vec3 before = vPosition - subject;
    float outside = vBaked.w < .5 && before.y > .5 && dot(before, eye - subject) > 0. ? distance(gl_FragCoord.xy, opening.xy) - opening.z : 1e5;
    if (outside < 0.) discard;
#endif
    vec3 n = normalize(vNormal), v = normalize(eye - vPosition), albedo = vAlbedo;
    float ao = vBaked.x, gloss = vBaked.y, glow = vBaked.z;
    float nl = dot(n, toSun), nv = max(dot(n, v), 0.), edge = 1. - nv, shadow = Shadow();
    vec3 up = vLight == 0 ? above[0] : above[1], down = vLight == 0 ? below[0] : below[1], light = vLight == 0 ? sun[0] : sun[1];
    vec3 c = albedo * (mix(down, up, n.y * .5 + .5) * ao
           + light * smoothstep(0., .38, nl) * shadow * (.84 + .16 * nl) * mix(ao, 1., .45));
    c += light * .55 * gloss * shadow * smoothstep(.955, .985, dot(n, normalize(toSun + v)));
    c += up * .22 * gloss * ao * smoothstep(.1, .9, reflect(-v, n).y);
    c += vRim.rgb * (edge * edge * edge) * (.35 + .65 * (n.y * .5 + .5)) * ao;
    vec3 jelly = albedo * mix(albedo * .55, vec3(1.25), smoothstep(.15, .95, nv)) + .28 * glow * smoothstep(.72, 1., nv) * mix(albedo, vec3(1.), .5);
    float hit = vRim.a; // the object's own color lights up first, then turns white
    c = mix(mix(c, jelly, min(glow, 1.)) + 2.4 * hit * albedo, vec3(1.), hit * hit);
#ifdef OPENED
    float paper = pictureSize.y * .005; // width of the visible cut edge, as if the scenery were paper
    c = mix(vec3(1., .9, .72) * (up + light * .6), c * (.7 + .3 * smoothstep(paper, paper * 6., outside)), step(paper, outside));
#endif
    result = vec4(Finish(c, vPosition), 1.);
}
)";

constexpr const char* InkFragment = R"(
in vec3 vPosition;
flat in vec4 vInk;
uniform vec3 inkColor;
void main() { result = vec4(Finish(mix(inkColor, vInk.rgb, vInk.a), vPosition), 1.); }
)";

constexpr const char* Ground = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 inside;
layout(location = 3) in vec4 outside;
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
layout(location = 10) in vec3 edges; // `edge`, `light` and `dark` of GroundVertex
layout(location = 11) in vec4 baked;
uniform mat4 viewProjection;
uniform mat4 shadowMatrix;
out vec3 vPosition;
out vec3 vShade;
out vec3 vNormal;
out vec3 vInside;
out vec3 vOutside;
out vec3 vEdges;
out vec4 vBaked; // from 0 to 1, as in GroundVertex: ambient occlusion, contrast of the patches, whether there is water inside, and outside
void main() {
    vec4 p = vec4(position, 1.);
    vPosition = vec3(dot(row0, p), dot(row1, p), dot(row2, p));
    vNormal = vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal));
    vInside = Linear(inside.rgb);
    vOutside = Linear(outside.rgb);
    vEdges = edges;
    vBaked = baked;
    vShade = (shadowMatrix * vec4(vPosition + vNormal * .045, 1.)).xyz;
    gl_Position = viewProjection * vec4(vPosition, 1.);
}
)";

constexpr const char* GroundFragment = R"(
in vec3 vPosition;
in vec3 vNormal;
in vec3 vInside;
in vec3 vOutside;
in vec3 vEdges;
in vec4 vBaked;
float Crisp(float d) { return clamp(d / max(fwidth(d), 1e-5) + .5, 0., 1.); }

#ifdef WATER
uniform float time;
/// Water in the style of cut paper: two bands of foam that come and go, and short ripples, horizontal in the game's view. `shore` is the
/// distance to the shore, `pixel` its change from one pixel to the next: GPUs can't compute that here if the next pixel is land.
/// Everything repeats after 20 pi seconds, when `time` restarts.
vec3 Water(vec3 albedo, float shore, float pixel) {
    vec2 p = vPosition.xz;
    float a = sin(p.x * .9 + time * .5 + 1.4 * sin(p.y * .7 - time * .3)), b = sin(p.y * 1.3 - time * .6 + 1.2 * sin(p.x * .6 + time * .2));
    float lap = .13 + .05 * a, wave = .62 + .16 * sin(time * .9 + b);
    float row = dot(p, vec2(.574, .402)) + .05 * a, line = floor(row);
    float ripple = 4. * abs(fract(dot(p, vec2(.12, -.17)) + .31 * line * line + time * .0636620) - .5) - 1.;
    albedo *= mix(1.22, .74, smoothstep(0., 3.5, shore));
    albedo = mix(albedo, vec3(.78, .94, .95), .45 * Crisp(.1 * (ripple - .6 - .3 * b) - abs(fract(row) - .5)) * smoothstep(.9, 1.8, shore));
    return mix(albedo, vec3(.86, .97, .96), max(clamp((lap - shore) / pixel + .5, 0., 1.), .55 * Crisp(.035 + .03 * b - abs(shore - wave))));
}
#endif

void main() {
    vec3 n = normalize(vNormal);
    float isInside = Crisp(vEdges.x);
    // The edge looks like that of thick paper: dark along the outside, light along the inside.
    vec3 lower = vOutside * (1. - .3 * smoothstep(-.4, 0., vEdges.x));
    vec3 upper = vInside * (1.12 - .12 * smoothstep(0., .25, vEdges.x));
    vec3 albedo = mix(lower, upper, isInside);
    albedo *= 1. + vBaked.y * (.16 * Crisp(vEdges.y) - .13 * Crisp(vEdges.z));
#ifdef WATER
    float pixel = max(fwidth(vEdges.x), 1e-5);
    bool isWater = mix(vBaked.w, vBaked.z, isInside) > .5;
    if (isWater) albedo = Water(mix(vOutside, vInside, isInside), abs(vEdges.x), pixel);
#endif
    float nl = dot(n, toSun), shadow = Shadow();
    vec3 c = albedo * (mix(below[0], above[0], n.y * .5 + .5) * vBaked.x
           + sun[0] * smoothstep(0., .38, nl) * shadow * (.84 + .16 * nl) * mix(vBaked.x, 1., .45));
#ifdef WATER
    if (isWater) c += .16 * albedo; // water keeps some of its color even if the light lacks that color
#endif
    result = vec4(Finish(c, vPosition), 1.);
}
)";

constexpr const char* Depth = R"(
layout(location = 0) in vec3 position;
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
uniform mat4 viewProjection;
void main() {
    vec4 p = vec4(position, 1.);
    gl_Position = viewProjection * vec4(dot(row0, p), dot(row1, p), dot(row2, p), 1.);
}
)";
constexpr const char* DepthOnly = "void main() {}\n";

constexpr const char* Mark = R"(
layout(location = 0) in vec2 corner;
layout(location = 1) in vec3 center;
layout(location = 2) in vec3 right;
layout(location = 3) in vec3 up;
layout(location = 4) in vec4 color;
layout(location = 5) in vec2 shape;
layout(location = 6) in vec4 part;
uniform mat4 viewProjection;
uniform vec3 focus;
uniform vec2 fogRange;
out vec2 vGlyph;
out vec2 vPlace;
out vec2 vSize;
flat out vec4 vColor;
flat out vec2 vShape;
void main() {
    vPlace = corner;
    vSize = vec2(length(right), length(up));
    vGlyph = mix(part.xy, part.zw, corner * .5 + .5);
    vColor = color * (1. - smoothstep(fogRange.x, fogRange.y, distance(center.xz, focus.xz)));
    vShape = shape;
    gl_Position = viewProjection * vec4(center + right * corner.x + up * corner.y, 1.);
}
)";

constexpr const char* MarkFragment = R"(
in vec2 vPlace;
in vec2 vSize;
flat in vec4 vColor;
flat in vec2 vShape;
in vec2 vGlyph;
uniform sampler2D glyphs;
out vec4 result;
/// Something that burst on the ground: a blot with a darker middle, and nine fingers of different lengths with a drop before each.
/// Kept short, since without a GPU it is also computed for all other shapes.
float Splat(float d, float edge) {
    float slope = vPlace.y / (abs(vPlace.x) + abs(vPlace.y) + 1e-5); // a cheap angle, from 0 to 9 around the blot:
    float angle = 2.25 * (vPlace.x < 0. ? 2. - slope : slope < 0. ? 4. + slope : slope), finger = floor(angle);
    float aside = (angle - finger) * 2. - 1., width = 1. - aside * aside;
    float size = fract(finger * .618 + vShape.y * 50.), reach = .07 + .23 * size;
    width *= width;
    width *= width;
    float bulge = reach * width * width, drop = length(vec2((d - .62 - reach) * .6, aside * d * .35)) - .05 * fract(size * 5.);
    vec3 covers = clamp(.5 - vec3(d - .46 - bulge, d - .28 - bulge * .5, drop) / (edge * 1.5), 0., 1.);
    return mix(max(covers.x, covers.z) * .5, 1., covers.y);
}
void main() {
    float d = length(vPlace), edge = max(fwidth(d), 1e-5), a = 1.;
    if (vShape.x < .5) a = clamp((1. - d) / edge, 0., 1.);
    else if (vShape.x > 1.5 && vShape.x < 2.5) { // slightly soft, so that wide rings look like light
        edge = max(edge, vShape.y * .3);
        a = clamp((1. - d) / edge, 0., 1.) * clamp((d - 1. + vShape.y) / edge, 0., 1.);
    }
    else if (vShape.x < 3.5) a = pow(clamp(1. - d, 0., 1.), vShape.x < 1.5 ? 1.3 : 2.2);
    else if (vShape.x > 8.) a = texture(glyphs, vGlyph).r;
    else if (vShape.x > 4.5) a = Splat(d, edge);
    else {
        vec2 p = abs(vPlace) * vSize, r = vec2(min(vSize.x, vSize.y) * vShape.y), q = p - vSize + r;
        float s = length(max(q, 0.)) + min(max(q.x, q.y), 0.) - r.x;
        a = clamp(.5 - s / max(fwidth(s), 1e-5), 0., 1.);
    }
    result = vColor * a;
}
)";

constexpr const char* Ribbon = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 color;
uniform mat4 viewProjection;
uniform vec3 focus;
uniform vec2 fogRange;
out vec4 vColor;
void main() {
    vColor = color * (1. - smoothstep(fogRange.x, fogRange.y, distance(position.xz, focus.xz)));
    gl_Position = viewProjection * vec4(position, 1.);
}
)";
constexpr const char* RibbonFragment = "in vec4 vColor;\nout vec4 result;\nvoid main() { result = vColor; }\n";

constexpr const char* Sky = R"(
out vec2 vPlace;
void main() {
    vPlace = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.;
    gl_Position = vec4(vPlace * 2. - 1., 1., 1.); // behind everything
}
)";

constexpr const char* Heavens = R"(
uniform mat3 look; // columns: from the image's center to its right edge, from its center to its upper edge, the view direction
out vec2 vPlace;
out vec3 vWay;
void main() {
    vPlace = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.;
    vWay = look * vec3(vPlace * 2. - 1., 1.);
    gl_Position = vec4(vPlace * 2. - 1., 1., 1.); // behind everything
}
)";
constexpr const char* HeavensFragment = R"(
in vec2 vPlace;
in vec3 vWay;
uniform vec3 top;
uniform vec3 bottom;
uniform vec3 toDisc;
uniform vec4 disc;    // color and radius; all angles in radians
uniform float stars;
uniform vec4 clouds;
uniform vec4 skyline;
uniform vec3 shape;   // of the silhouettes: width, height, slope
uniform vec4 windows;
uniform float time;
out vec4 result;
float Crisp(float d) { return clamp(d / max(fwidth(d), 1e-5) + .5, 0., 1.); }
/// Returns a pseudo-random value from 0 to 1. The same on every GPU, unlike the usual formula with a sine.
float Chance(vec2 cell) {
    uvec2 mixed = uvec2(ivec2(round(cell))) * uvec2(1597334673u, 3812015801u);
    return float((mixed.x ^ mixed.y) * 1597334673u >> 8u) / 16777216.;
}
/// Returns how far a point is below the upper edge of a row of shapes with random heights; negative above.
float Row(vec2 at, float width, float height, float slope) {
    float x = at.x / width, side = 1. - abs(fract(x) * 2. - 1.);
    return height * (.3 + .7 * Chance(vec2(floor(x), width * 1000.))) * min(1., slope * side) - at.y;
}
/// Like `Row`, but the shapes have round tops.
float Puffs(vec2 at, float width, float height) {
    float x = at.x / width, side = fract(x) * 2. - 1.;
    return height * (.4 + .6 * Chance(vec2(floor(x), width * 1000.))) * sqrt(1. - side * side) - at.y;
}
void main() {
    vec3 way = normalize(vWay);
    vec2 at = vec2(atan(way.x, way.z), asin(way.y));
    vec3 c = mix(bottom, top, smoothstep(0., .5, at.y));

    vec2 cell = floor(at * 22.), spot = fract(at * 22.) - .5;
    float luck = Chance(cell);
    float star = .02 + .1 * (luck - .72) - length(spot - .7 * (vec2(Chance(cell + 3.), Chance(cell + 5.)) - .5));
    c += stars * step(.72, luck) * clamp(star / (22. * fwidth(at.y)) + .5, 0., 1.); // `Crisp` would draw lines where cells meet

    float away = acos(clamp(dot(way, toDisc), -1., 1.)) / disc.w;
    c = mix(c, disc.rgb, max(Crisp(1. - away), .22 * Crisp(1.5 - away) + .14 * Crisp(2.2 - away)));

    for (float i = 0.; i < 2.; ++i) { // clouds with flat undersides
        vec2 p = at + vec2(time * .003 * (1. + i) + 1.7 * i, -.15 - .1 * i);
        float tall = .1 * smoothstep(.1, 1., sin(p.x * 5.3 + 1.));
        float cloud = min(max(Puffs(p, .13, tall), Puffs(p + vec2(.05, 0.), .07, tall * .75)), p.y) - .002;
        c = mix(c, clouds.rgb, clouds.a * (1. - .4 * i) * Crisp(cloud));
    }
    for (float i = 0.; i < 2.; ++i) { // skyline: the far row is paler, and both fade into mist below
        vec2 size = shape.xy * (1. - .35 * i), p = at + vec2(.37 * i, 0.);
        float row = max(Row(p, size.x, size.y, shape.z), Row(p + size.x * .5, size.x * .8, size.y * .8, shape.z));
        vec3 paper = mix(bottom, skyline.rgb, (.5 + .4 * i) * smoothstep(.02, shape.y, at.y));
        vec2 pane = at * vec2(150., 110.);
        float isLit = windows.a * i * step(.74, Chance(floor(pane))) * step(.3, fract(pane.x)) * step(.35, fract(pane.y)) * step(.012, row);
        c = mix(c, mix(paper, windows.rgb, isLit), skyline.a * Crisp(row));
    }
    if (at.y < 0.) c = bottom; // below the horizon, where the ground ends
    vec2 q = vPlace - .5;
    result = vec4(c * (1. - .45 * dot(q, q)), 1.);
}
)";
constexpr const char* EffectFragment = R"(
in vec2 vPlace;
uniform sampler2D picture;
uniform vec4 tone;
uniform vec2 strength; // brightness, noise
uniform vec3 view;     // center and radius of the visible circle; radius 0: everything is visible
uniform float aspect;
uniform float time;
out vec4 result;
void main() {
    vec3 c = texture(picture, vPlace).rgb * strength.x;
    c = mix(c, dot(c, vec3(.3, .59, .11)) * tone.rgb, tone.a);
    vec2 cell = floor(gl_FragCoord.xy / 2.) + floor(time * 24.) * vec2(17., 59.);
    c += (fract(sin(dot(mod(cell, 1024.), vec2(12.9898, 78.233))) * 43758.5453) - .5) * strength.y;
    float edge = view.z <= 0. ? 1. : 1. - smoothstep(view.z * .94, view.z, length((vPlace - view.xy) * vec2(aspect, 1.)));
    result = vec4(c * edge, 1.);
}
)";
/// Smooths jagged edges: blurs each pixel along the diagonal on which the brightness changes less. Where both are alike, as in plain
/// areas, the pixel stays as it is.
constexpr const char* SmoothFragment = R"(
in vec2 vPlace;
uniform sampler2D picture;
out vec4 result;
void main() {
    vec2 corner = .5 / vec2(textureSize(picture, 0)), other = vec2(corner.x, -corner.y);
    vec4 a = texture(picture, vPlace - corner), b = texture(picture, vPlace + corner); // each the average of four pixels
    vec4 c = texture(picture, vPlace - other), d = texture(picture, vPlace + other);
    const vec4 brightness = vec4(.3, .59, .11, 0.);
    float rising = abs(dot(b - a, brightness)), falling = abs(dot(d - c, brightness));
    float amount = clamp(4. * (falling - rising) / (falling + rising + .06), -1., 1.);
    result = mix(texelFetch(picture, ivec2(gl_FragCoord.xy), 0), .5 * (amount > 0. ? a + b : c + d), abs(amount));
}
)";
constexpr const char* SkyFragment = R"(
in vec2 vPlace;
uniform vec3 top;
uniform vec3 bottom;
out vec4 result;
void main() {
    vec2 q = vPlace - .5;
    result = vec4(mix(bottom, top, smoothstep(0., 1., vPlace.y)) * (1. - .45 * dot(q, q)), 1.);
}
)";
}
