#include "engine/render/scene_painter.h"

#include "engine/core/text.h"
#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/render/shaders.h"
#include "engine/scene/time.h"

#include <algorithm>
#include <cmath>
#include <cstddef>

namespace {
Vec3 Linear(const Color& color, float strength = 1) {
    const Color linear = color.Linear();
    return Vec3{linear.r, linear.g, linear.b} * strength;
}

bool MayCover(const MeshData& mesh, const Camera& camera) {
    if (camera.cutawayRadius <= 0 || !camera.Subject()) return false;
    const Vec3 position = camera.Subject()->Position();
    const Vec3 before = position + (camera.GetTransform().Position() - position).Normalized() * 3;
    const Bounds& bounds = mesh.bounds;
    return (before - Vec3{std::clamp(before.x, bounds.min.x, bounds.max.x), std::clamp(before.y, bounds.min.y, bounds.max.y),
                          std::clamp(before.z, bounds.min.z, bounds.max.z)})
               .Length() < 3 + camera.cutawayRadius;
}
}

Program ScenePainter::Make(const char* vertex, const std::string& fragment) {
    Program program;
    program.id = LinkProgram(std::string(Shaders::Head) + vertex, Shaders::Head + fragment);
    return program;
}

void ScenePainter::Start(bool isSoftware, bool isFullQuality) {
    _isSoftware = isSoftware;
    for (const bool isShaded : {false, true}) { // separate programs: on some GPUs even unused features cost time
        const char* light = !isShaded ? "#define SHADELESS\n" : isSoftware && !isFullQuality ? "#define ONE_LOOK\n" : "";
        _solid[isShaded] = Make(Shaders::Solid, Format("{}{}{}", light, Shaders::Light, Shaders::SolidFragment));
        _cutaway[isShaded] = Make(Shaders::Solid, Format("#define OPENED\n{}{}{}", light, Shaders::Light, Shaders::SolidFragment));
        _ground[isShaded] = Make(Shaders::Ground, Format("{}{}{}", light, Shaders::Light, Shaders::GroundFragment));
        _water[isShaded] = Make(Shaders::Ground, Format("#define WATER\n{}{}{}", light, Shaders::Light, Shaders::GroundFragment));
    }
    _ink = Make(Shaders::Solid, Format("#define SHADELESS\n{}{}", Shaders::Light, Shaders::InkFragment));
    _depth = Make(Shaders::Depth, Shaders::DepthOnly);
    _mark = Make(Shaders::Mark, Shaders::MarkFragment);
    _ribbon = Make(Shaders::Ribbon, Shaders::RibbonFragment);
    _sky = Make(Shaders::Sky, Shaders::SkyFragment);
    _heavens = Make(Shaders::Heavens, Shaders::HeavensFragment);
    _smooth = Make(Shaders::Sky, Shaders::SmoothFragment);
    _effect = Make(Shaders::Sky, Shaders::EffectFragment);
    glGenBuffers(1, &_instances);
    glGenVertexArrays(1, &_emptyArray);
    MakeMarks();
    MakeRibbons();
    for (auto& [coarse, fine] : _shadowMaps) coarse = ShadowMap(1024), fine = ShadowMap(2048);
}

void ScenePainter::Stop() {
    _meshes.Forget();
    _isWarm = false;
}

void ScenePainter::ForgetShadows() {
    for (auto& maps : _shadowMaps)
        for (ShadowMap& map : maps) map.Forget();
}

void ScenePainter::MakeMarks() {
    static constexpr float corners[] = {-1, -1, 1, -1, -1, 1, 1, 1};
    GLuint square = 0;
    glGenVertexArrays(1, &_markArray);
    glBindVertexArray(_markArray);
    glGenBuffers(1, &square);
    glBindBuffer(GL_ARRAY_BUFFER, square);
    glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STATIC_DRAW);
    Attribute(0, 2, GL_FLOAT, false, 8, 0, 0);
    glGenBuffers(1, &_marks);
    glBindBuffer(GL_ARRAY_BUFFER, _marks);
    constexpr size_t size = sizeof(MarkInstance);
    Attribute(1, 3, GL_FLOAT, false, size, offsetof(MarkInstance, center), 1);
    Attribute(2, 3, GL_FLOAT, false, size, offsetof(MarkInstance, right), 1);
    Attribute(3, 3, GL_FLOAT, false, size, offsetof(MarkInstance, up), 1);
    Attribute(4, 4, GL_FLOAT, false, size, offsetof(MarkInstance, color), 1);
    Attribute(5, 2, GL_FLOAT, false, size, offsetof(MarkInstance, shape), 1);
    Attribute(6, 4, GL_FLOAT, false, size, offsetof(MarkInstance, part), 1);
}

void ScenePainter::MakeRibbons() {
    glGenVertexArrays(1, &_ribbonArray);
    glBindVertexArray(_ribbonArray);
    glGenBuffers(1, &_ribbons);
    glBindBuffer(GL_ARRAY_BUFFER, _ribbons);
    Attribute(0, 3, GL_FLOAT, false, sizeof(RibbonVertex), 0, 0);
    Attribute(1, 4, GL_FLOAT, false, sizeof(RibbonVertex), offsetof(RibbonVertex, color), 0);
}

void ScenePainter::Draw(const Camera& camera, GLuint framebuffer, int width, int height, bool isTransparent, const std::optional<Rect>& part) {
    const RenderList& list = RenderList::Get();
    const View view = Aim(camera, width, height);
    glBindBuffer(GL_ARRAY_BUFFER, _instances);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.Instances().size_bytes()), list.Instances().data(), GL_STREAM_DRAW);
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LEQUAL);
    glFrontFace(GL_CW);
    glEnable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    if (view.isShaded) DrawShadows(view, list);

    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, width, height);
    Clip(part);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, view.shadows.Texture());
    DrawSolids(view, list);
    DrawInk(view, list);
    glDisable(GL_CULL_FACE);
    if (!isTransparent) DrawSky(view);
    DrawTransparent(view, list);
    Clip({});
    constexpr GLenum depth = GL_DEPTH_ATTACHMENT; // the depth buffer isn't needed any more
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &depth);
}

ScenePainter::View ScenePainter::Aim(const Camera& camera, int width, int height) {
    const Place& place = Atmosphere::Current();
    const Vec3 focus = camera.Target() ? camera.PointOnGround() : Atmosphere::Focus();
    ShadowMap& shadows = _shadowMaps[camera.Target() ? 1 : 0][height > 800 ? 1 : 0]; // the finer map for large images: about one texel per pixel
    shadows.Aim(place, focus);
    // In windows of any shape, outlines are as wide, relative to the cars, as in a 16:9 window.
    const float line = place.inkWidth * 2 * std::tan(camera.LandscapeFieldOfView() * DegToRad / 2);
    return {camera, place, shadows, focus, camera.Projection() * camera.View(), line, width, height, hasShadows && place.shadowStrength > 0};
}

void ScenePainter::DrawShadows(const View& view, const RenderList& list) {
    glCullFace(GL_BACK);
    glUseProgram(_depth.id);
    _depth.Set("viewProjection", view.shadows.FromWorld());
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2);
    view.shadows.Draw(list, [this](const Batch& batch) { DrawBatch(batch, batch.mesh->ForShadow(), batch.count); });
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void ScenePainter::DrawSolids(const View& view, const RenderList& list) {
    SetLight(_water[view.isShaded], view);
    _water[view.isShaded].Set("time", float(std::fmod(Time::Now(), 20 * double(Pi))));
    SetLight(_ground[view.isShaded], view);
    SetCutaway(_cutaway[view.isShaded], view);
    SetLight(_solid[view.isShaded], view);
    _solid[view.isShaded].Set("ink", 0);
    glCullFace(GL_BACK);
    for (const Batch& batch : list.Batches()) {
        const auto& solid = batch.mesh->isCutAway && MayCover(*batch.mesh, view.camera) ? _cutaway : _solid;
        const auto& programs = batch.mesh->ground.empty() ? solid : batch.mesh->hasWater ? _water : _ground;
        glUseProgram(programs[view.isShaded].id);
        DrawBatch(batch, *batch.mesh, batch.visibleCount);
    }
}

/// Draws the outlines: the back faces of slightly enlarged meshes, of which only the rims show.
void ScenePainter::DrawInk(const View& view, const RenderList& list) {
    SetLight(_ink, view);
    _ink.Set("ink", view.line);
    _ink.Set("ahead", 0);
    _ink.Set("inkColor", Linear(view.place.ink));
    glCullFace(GL_FRONT);
    for (const Batch& batch : list.Batches())
        if (batch.hasInk && hasInk) DrawBatch(batch, *batch.mesh, batch.visibleCount);
    glCullFace(GL_BACK);
}

/// Fills the pixels that nothing else has covered.
void ScenePainter::DrawSky(const View& view) {
    const Place& place = view.place;
    const Heavens* heavens = Atmosphere::HeavensSeenBy(view.camera); // slow to draw, but only cut scenes look above the horizon
    Program& program = heavens ? _heavens : _sky;
    glUseProgram(program.id);
    const bool isBelowHorizon = place.heavens && !heavens; // portrait windows can show the edge of the ground: fog hides it
    const Color &top = isBelowHorizon ? place.fog : place.sky, &bottom = isBelowHorizon ? place.fog : place.skyBelow;
    program.Set("top", Vec3{top.r, top.g, top.b});
    program.Set("bottom", Vec3{bottom.r, bottom.g, bottom.b});
    if (heavens) SetHeavens(view.camera, *heavens, place.yaw);
    glBindVertexArray(_emptyArray);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void ScenePainter::DrawTransparent(const View& view, const RenderList& list) {
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);
    for (Program* program : {&_mark, &_ribbon}) {
        glUseProgram(program->id);
        program->Set("viewProjection", view.clip);
        program->Set("fogRange", Vec2{view.place.fogFrom, view.place.fogTo});
        program->Set("focus", view.focus);
    }
    if (!_isWarm && !view.camera.Target()) WarmUp(list, view);
    glBindTexture(GL_TEXTURE_2D, glyphAtlas ? glyphAtlas() : 0); // 0 unbinds the shadow map, which needs another type of sampler
    DrawMarks(list, true);
    DrawRibbons(list.Ribbons());
    if (!list.Subject().empty()) DrawOutline(list.Subject(), view);
    glDisable(GL_DEPTH_TEST); // bars and texts stay readable behind houses
    DrawMarks(list, false);
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

// Uniforms

void ScenePainter::SetLight(Program& program, const View& view) {
    static constexpr Mat4 toTexture{{0.5f, 0, 0, 0, 0, 0.5f, 0, 0, 0, 0, 0.5f, 0, 0.5f, 0.5f, 0.5f, 1}}; // from -1 .. 1 to 0 .. 1
    const Place& place = view.place;
    glUseProgram(program.id);
    const LightSet &a = place.scenery, &b = place.movers ? *place.movers : place.scenery;
    const Vec3 sun[] = {Linear(a.sun, a.sunStrength), Linear(b.sun, b.sunStrength)},
               above[] = {Linear(a.above, a.aboveStrength), Linear(b.above, b.aboveStrength)},
               below[] = {Linear(a.below, a.belowStrength), Linear(b.below, b.belowStrength)};
    program.Set("viewProjection", view.clip);
    program.Set("eye", view.camera.GetTransform().Position());
    program.Set("toSun", Quat::Euler(place.pitch, place.yaw, 0) * Vec3{0, 0, -1});
    program.Set("sun", sun, 2);
    program.Set("above", above, 2);
    program.Set("below", below, 2);
    program.Set("fog", Linear(place.fog));
    program.Set("fogRange", Vec2{place.fogFrom, place.fogTo});
    program.Set("focus", view.focus);
    program.Set("pictureSize", Vec2{float(view.width), float(view.height)});
    program.Set("shadowMatrix", toTexture * view.shadows.FromWorld());
    const Rect& part = view.shadows.Part();
    glUniform4f(program.Location("shaded"), part.x, part.y, part.x + part.width, part.y + part.height);
    program.Set("shadowStrength", place.shadowStrength);
    glUniform1i(program.Location("shadowMap"), 0);
}

void ScenePainter::SetCutaway(Program& program, const View& view) {
    const Camera& camera = view.camera;
    if (camera.cutawayRadius <= 0 || !camera.Subject()) return;
    SetLight(program, view);
    program.Set("ink", 0);
    const Vec3 subject = camera.Subject()->Position(), seen = camera.WorldToScreen(subject + Vec3{0, 0.4f, 0});
    const float unit = float(view.height) / 2 / (std::tan(camera.FieldOfView() * DegToRad / 2) * seen.z); // pixels per unit at the subject
    program.Set("subject", subject);
    program.Set("opening", Vec3{seen.x * float(view.width) / float(Renderer::Width()), seen.y * float(view.height) / float(Renderer::Height()),
                                camera.cutawayRadius * unit});
}

void ScenePainter::SetHeavens(const Camera& camera, const Heavens& heavens, float sunYaw) {
    const Transform& eye = camera.GetTransform();
    const float up = std::tan(camera.FieldOfView() * DegToRad / 2);
    const Vec3 look[] = {eye.Right() * (up * camera.Aspect()), eye.Up() * up, eye.Forward()};
    glUniformMatrix3fv(_heavens.Location("look"), 1, GL_FALSE, &look[0].x);
    const auto set = [this](const char* name, const Color& color, float last) {
        glUniform4f(_heavens.Location(name), color.r, color.g, color.b, last);
    };
    set("disc", heavens.disc, heavens.discSize * DegToRad / 2);
    set("clouds", heavens.clouds, heavens.clouds.a);
    set("skyline", heavens.skyline, heavens.skyline.a);
    set("windows", heavens.windows, heavens.windows.a);
    _heavens.Set("toDisc", Quat::Euler(-heavens.discHeight, sunYaw + 180, 0) * Vec3::Forward());
    _heavens.Set("shape", Vec3{heavens.width * DegToRad, heavens.height * DegToRad, heavens.slope});
    _heavens.Set("stars", heavens.stars);
    _heavens.Set("time", float(std::fmod(Time::Now(), 3600.0)));
}

// Draw calls

void ScenePainter::DrawBatch(const Batch& batch, const MeshData& data, int instanceCount) {
    if (instanceCount <= 0) return;
    const GpuMesh& mesh = _meshes.Get(data);
    glBindVertexArray(mesh.array);
    glBindBuffer(GL_ARRAY_BUFFER, _instances);
    const size_t start = size_t(batch.first) * sizeof(Instance);
    for (GLuint i = 0; i < 6; ++i) Attribute(4 + i, 4, GL_FLOAT, false, sizeof(Instance), start + i * 16, 1);
    glDrawElementsInstanced(GL_TRIANGLES, mesh.count, GL_UNSIGNED_INT, nullptr, instanceCount);
    constexpr int Share = 12;                            // draw calls per flush
    if (_isSoftware && ++_calls % Share == 0) glFlush(); // software drawing: lets other cores start on these calls
}

/// Draws the subject's outline wherever something covers it. Overwrites depth values, which nothing needs afterward.
void ScenePainter::DrawOutline(std::span<const Batch> subject, const View& view) {
    const auto draw = [&] {
        for (const Batch& batch : subject) DrawBatch(batch, *batch.mesh, batch.visibleCount);
    };
    glDisable(GL_BLEND);
    glEnable(GL_CULL_FACE);
    // Moves the subject's own pixels to the far plane, so that no outline is drawn on them.
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_ALWAYS);
    glDepthRangef(1, 1);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    glCullFace(GL_BACK);
    glUseProgram(_depth.id);
    _depth.Set("viewProjection", view.clip);
    draw();
    glDepthMask(GL_FALSE);
    glDepthFunc(GL_GREATER);
    glDepthRangef(0, 1);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glCullFace(GL_FRONT);
    glUseProgram(_ink.id);
    _ink.Set("ink", 3 * view.line);
    _ink.Set("ahead", 0.25f); // units toward the camera, so that an object that only touches the subject doesn't count as covering it
    _ink.Set("inkColor", Vec3{1, 0.92f, 0.78f});
    draw();
    glDepthFunc(GL_LEQUAL);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
}

void ScenePainter::DrawRibbons(std::span<const RibbonVertex> vertices) {
    if (vertices.empty()) return;
    glUseProgram(_ribbon.id);
    glBindVertexArray(_ribbonArray);
    glBindBuffer(GL_ARRAY_BUFFER, _ribbons);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(vertices.size()));
}

/// Marks of order 0 or less are drawn below ribbons, the others above.
void ScenePainter::DrawMarks(const RenderList& list, bool below) {
    const auto marks = list.Marks();
    const size_t split = list.MarksBelow();
    const auto part = below ? marks.first(split) : marks.subspan(split);
    if (part.empty()) return;
    glUseProgram(_mark.id);
    glBindVertexArray(_markArray);
    glBindBuffer(GL_ARRAY_BUFFER, _marks);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(part.size_bytes()), part.data(), GL_STREAM_DRAW);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(part.size()));
}

/// Issues empty draw calls with rarely used shader programs. Some drivers compile a program only when it is first used with a certain
/// type of texture, which would cause a hitch in the middle of a fight.
void ScenePainter::WarmUp(const RenderList& list, const View& view) {
    const auto batch = std::ranges::find_if(list.Batches(), [](const Batch& each) { return each.visibleCount > 0 && each.mesh->ground.empty(); });
    if (batch == list.Batches().end()) return;
    _isWarm = true;
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 0, 0);
    static constexpr RibbonVertex nowhere[3] = {};
    DrawRibbons(nowhere);
    DrawOutline(std::span(&*batch, 1), view);
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
    glUseProgram(_cutaway[view.isShaded].id);
    DrawBatch(*batch, *batch->mesh, 1);
    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    glDisable(GL_SCISSOR_TEST);
}

void ScenePainter::Smooth(GLuint picture, GLuint framebuffer, int width, int height, const std::optional<Rect>& part) {
    BeginCopy(_smooth, picture, framebuffer, width, height);
    Clip(part);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    Clip({});
}

/// Limits drawing to a part of the framebuffer, or ends the limit.
void ScenePainter::Clip(const std::optional<Rect>& part) {
    if (!part) return glDisable(GL_SCISSOR_TEST);
    glEnable(GL_SCISSOR_TEST);
    glScissor(int(part->x), int(part->y), int(part->width) + 1, int(part->height) + 1);
}

void ScenePainter::Present(const PostProcessing& effect, GLuint picture, int width, int height) {
    BeginCopy(_effect, picture, 0, width, height);
    glUniform4f(_effect.Location("tone"), effect.tone.r, effect.tone.g, effect.tone.b, effect.tone.a);
    _effect.Set("strength", Vec2{effect.gain, effect.grain});
    _effect.Set("view", Vec3{effect.center.x, effect.center.y, effect.radius});
    _effect.Set("aspect", float(width) / float(height));
    _effect.Set("time", float(std::fmod(Time::RealNow(), 60.0)));
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void ScenePainter::BeginCopy(const Program& program, GLuint picture, GLuint framebuffer, int width, int height) {
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, width, height);
    glDisable(GL_DEPTH_TEST);
    glUseProgram(program.id);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture);
    glBindVertexArray(_emptyArray);
}
