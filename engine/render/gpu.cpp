#include "engine/core/log.h"
#include "engine/render/atmosphere.h"
#include "engine/render/camera.h"
#include "engine/render/effort.h"
#include "engine/render/gpu_meshes.h"
#include "engine/render/program.h"
#include "engine/render/render_list.h"
#include "engine/render/renderer.h"
#include "engine/render/shaders.h"
#include "engine/render/shadow_map.h"
#include "engine/render/sight.h"
#include "engine/render/surface.h"
#include "engine/scene/frame.h"
#include "engine/scene/time.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

namespace {
struct Program {
    GLuint id = 0;
    std::unordered_map<std::string, GLint> places;

    GLint Place(const char* name) {
        const auto found = places.find(name);
        if (found != places.end()) return found->second;
        return places[name] = glGetUniformLocation(id, name);
    }
    void Set(const char* name, float value) { glUniform1f(Place(name), value); }
    void Set(const char* name, Vec2 value) { glUniform2f(Place(name), value.x, value.y); }
    void Set(const char* name, Vec3 value) { glUniform3f(Place(name), value.x, value.y, value.z); }
    void Set(const char* name, const Mat4& value) { glUniformMatrix4fv(Place(name), 1, GL_FALSE, value.m); }
    void Set(const char* name, const Vec3* values, int count) { glUniform3fv(Place(name), count, &values->x); }
};

Vec3 Linear(const Color& color, float strength = 1) {
    const Color linear = color.Linear();
    return Vec3{linear.r, linear.g, linear.b} * strength;
}
}

class Gpu {
public:
    static Gpu& Get() {
        static Gpu& gpu = *new Gpu();
        return gpu;
    }

    bool Start(SDL_Window* window) {
        _window = window;
        _context = SDL_GL_CreateContext(window);
        if (!_context) {
            Log::Error("There is no OpenGL ES 3.0: {}", SDL_GetError());
            return false;
        }
        SDL_GL_SetSwapInterval(1);
        const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
        _isSoftware = name.find("llvmpipe") != name.npos || name.find("softpipe") != name.npos || name.find("SwiftShader") != name.npos;
        for (const bool isShaded : {false, true}) { // some machines pay for what a program could do
            const char* light = !isShaded ? "#define SHADELESS\n" : _isSoftware && !_isWhole ? "#define ONE_LOOK\n" : "";
            _solid[isShaded] = Make(Shaders::Solid, Format("{}{}{}", light, Shaders::Light, Shaders::SolidLight));
            _opened[isShaded] = Make(Shaders::Solid, Format("#define OPENED\n{}{}{}", light, Shaders::Light, Shaders::SolidLight));
            _ground[isShaded] = Make(Shaders::Ground, Format("{}{}{}", light, Shaders::Light, Shaders::GroundLight));
            _water[isShaded] = Make(Shaders::Ground, Format("#define WATER\n{}{}{}", light, Shaders::Light, Shaders::GroundLight));
        }
        _ink = Make(Shaders::Solid, Format("#define SHADELESS\n{}{}", Shaders::Light, Shaders::InkLight));
        _depth = Make(Shaders::Depth, Shaders::DepthOnly);
        _mark = Make(Shaders::Mark, Shaders::MarkLight);
        _ribbon = Make(Shaders::Ribbon, Shaders::RibbonLight);
        _sky = Make(Shaders::Sky, Shaders::SkyLight);
        _heavens = Make(Shaders::Heavens, Shaders::HeavensLight);
        _effect = Make(Shaders::Sky, Shaders::EffectLight);
        Surface::resolvesItself = !_isSoftware && epoxy_has_gl_extension("GL_EXT_multisampled_render_to_texture");
        glGenBuffers(1, &_instances);
        glGenVertexArrays(1, &_nothing);
        MakeMarks();
        MakeRibbons();
        for (auto& [coarse, fine] : _shadowMaps) coarse = ShadowMap(1024), fine = ShadowMap(2048);
        if (!_ownsWindow) {
            SDL_DisplayMode display{};
            SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window)), &display);
            _effort = Effort(_isSoftware ? 3 : 0, display.refresh_rate > 0 ? display.refresh_rate : 60);
        }
        running = mustShow = true;
        return true;
    }

    void Stop() {
        if (!running) return;
        running = false;
        _meshes.Forget(); // the objects go with the context
        SDL_GL_DeleteContext(_context);
        if (_ownsWindow) SDL_DestroyWindow(_window);
        _window = nullptr;
        _picture = {};
        _smooth = {};
        _targetSurface = {};
        _ownsWindow = _isWhole = _isWarm = false;
        _effort = {};
        _coveredSince = 0;
        takers.clear();
        width = height = 0;
    }

    /// The player may have resized the window. The size then holds for a whole frame: it is laid out before it is drawn.
    void Measure() {
        if (running) SDL_GL_GetDrawableSize(_window, &width, &height);
    }

    /// Draws for a player, as well as the machine can in time. Pictures for tests and files are always whole.
    void DrawInTime() {
        using Seconds = std::chrono::duration<float>;
        const auto begin = std::chrono::steady_clock::now();
        DrawFrame();
        const auto end = std::chrono::steady_clock::now();
        const float frame = Seconds(end - std::exchange(_lastShown, end)).count();
        if (!_ownsWindow && !_isStill) _effort.Judge(Seconds(end - begin).count(), frame);
    }

    void DrawFrame() {
        if (!running) return;
        if (width <= 0 || height <= 0) return;
        Camera* camera = Camera::Main();
        const float share = scale * _effort.Scale();
        const int w = std::max(1, int(float(width) * share)), h = std::max(1, int(float(height) * share));
        _isStill = IsStill(camera, w, h);
        const bool isAsked = keepPicture || !takers.empty(), isFilm = camera && camera->effect; // whose grain moves
        if (_isStill && !mustShow && !isFilm && !isAsked) return;                               // the window shows it already
        mustShow = isFilm;
        if (camera && _isStill) {
            Finish(*camera);
        } else if (camera) {
            const bool isSmooth = _effort.IsSmooth();
            _picture.Resize(w, h);
            if (isSmooth) _smooth.BeginSmooth(w, h, _picture.color);
            Draw(*camera, isSmooth ? _smooth.frame : _picture.frame, w, h, false);
            if (isSmooth) _smooth.EndSmooth(_picture.frame);
            Finish(*camera);
        } else {
            glBindFramebuffer(GL_FRAMEBUFFER, 0);
            glClearColor(0, 0, 0, 1);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, width, height);
        Renderer::onOverlay()();
        if (isAsked) ReadBack();
        SDL_GL_SwapWindow(_window);
        for (const auto& take : std::exchange(takers, {})) take(picture, width, height);
        if (!_isStill) _meshes.DropUnused();
    }

    void DrawTarget(const Camera& camera, RenderTarget& target) {
        if (!running) return;
        mustShow = true; // some widget shows it
        if (!target._frame) {
            const int copies = target._shrinks ? int(std::log2(std::max(target._width, target._height))) : 0;
            target._texture = MakeTexture(GL_RGBA8, target._width, target._height, copies);
            glGenFramebuffers(1, &target._frame);
            glBindFramebuffer(GL_FRAMEBUFFER, target._frame);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target._texture, 0);
        }
        _targetSurface.BeginSmooth(target._width, target._height, target._texture);
        RenderList::Get().Build(camera);
        Draw(camera, _targetSurface.frame, target._width, target._height, target._isClear);
        _targetSurface.EndSmooth(target._frame);
        if (target._shrinks) {
            glBindTexture(GL_TEXTURE_2D, target._texture);
            glGenerateMipmap(GL_TEXTURE_2D);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }

    static void Free(RenderTarget& target) {
        if (!Get().running) return;
        if (target._frame) glDeleteFramebuffers(1, &target._frame);
        if (target._texture) glDeleteTextures(1, &target._texture);
    }

    void ReadBack() {
        picture.resize(size_t(width) * size_t(height) * 4);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.data());
        keepPicture = false;
    }

    std::vector<uint8_t> Read(const RenderTarget& target) const {
        if (!running || !target._frame) return {};
        const size_t row = size_t(target._width) * 4;
        std::vector<uint8_t> pixels(row * size_t(target._height));
        glBindFramebuffer(GL_FRAMEBUFFER, target._frame);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        for (int y = 0; y < target._height; ++y)
            glReadPixels(0, target._height - 1 - y, target._width, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixels[size_t(y) * row]);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        return pixels;
    }

    void OwnWindow(bool isWhole) {
        _ownsWindow = true;
        _isWhole = isWhole;
        _effort = Effort(isWhole ? 0 : 1);
    }

    bool running = false, keepPicture = false;
    bool isCovered = false, isChanged = false; // since the last picture
    bool mustShow = true;                      // the window shows something older than the last picture
    bool shadows = true, ink = true, drawing = true;
    unsigned (*letters)() = nullptr;
    float scale = 1;
    int width = 0, height = 0;
    std::vector<uint8_t> picture;
    std::vector<std::function<void(const std::vector<uint8_t>&, int, int)>> takers; ///< of the next one

private:
    static Program Make(const char* vertex, const std::string& fragment) {
        Program program;
        program.id = LinkProgram(std::string(Shaders::Head) + vertex, Shaders::Head + fragment);
        return program;
    }

    /// Whether the last picture of the scene will do: something dark lies over it, or the camera sees the same.
    bool IsStill(Camera* camera, int w, int h) {
        if (!std::exchange(isCovered, false) && !keepPicture) _coveredSince = Time::RealNow();
        if (std::exchange(_isEmpty, !camera) != !camera) mustShow = true;
        if (!camera) return true;
        const bool isSameSize = w == _picture.width && h == _picture.height, isSame = isSameSize && camera == _lastCamera;
        _lastCamera = camera;
        if (isSame && Time::RealNow() - _coveredSince > 1 && !std::exchange(isChanged, false)) return true;
        RenderList::Get().Build(*camera);
        return _sight.IsSame(*camera, shadows, ink) && isSameSize;
    }

    /// Brings the picture to the screen.
    void Finish(const Camera& camera) {
        if (camera.effect) Show(*camera.effect);
        else _picture.CopyTo(0, width, height);
    }

    void Show(const PictureEffect& effect) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, width, height);
        glDisable(GL_DEPTH_TEST);
        glUseProgram(_effect.id);
        glUniform4f(_effect.Place("tone"), effect.tone.r, effect.tone.g, effect.tone.b, effect.tone.a);
        _effect.Set("strength", Vec2{effect.gain, effect.grain});
        _effect.Set("view", Vec3{effect.center.x, effect.center.y, effect.radius});
        _effect.Set("aspect", float(width) / float(height));
        _effect.Set("time", std::fmod(float(Time::RealNow()), 60.0f));
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, _picture.color);
        glBindVertexArray(_nothing);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }

    void MakeMarks() {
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

    void MakeRibbons() {
        glGenVertexArrays(1, &_ribbonArray);
        glBindVertexArray(_ribbonArray);
        glGenBuffers(1, &_ribbons);
        glBindBuffer(GL_ARRAY_BUFFER, _ribbons);
        Attribute(0, 3, GL_FLOAT, false, sizeof(RibbonVertex), 0, 0);
        Attribute(1, 4, GL_FLOAT, false, sizeof(RibbonVertex), offsetof(RibbonVertex, color), 0);
    }

    void DrawBatch(const Batch& batch, const MeshData& data, int copies) {
        if (copies <= 0) return;
        const GpuMesh& mesh = _meshes.Get(data);
        glBindVertexArray(mesh.array);
        glBindBuffer(GL_ARRAY_BUFFER, _instances);
        const size_t start = size_t(batch.first) * sizeof(Instance);
        for (GLuint i = 0; i < 6; ++i) Attribute(4 + i, 4, GL_FLOAT, false, sizeof(Instance), start + i * 16, 1);
        glDrawElementsInstanced(GL_TRIANGLES, mesh.count, GL_UNSIGNED_INT, nullptr, copies);
        constexpr int Share = 12;                            // calls
        if (_isSoftware && ++_calls % Share == 0) glFlush(); // other cores draw these while this one goes on
    }

    void SetLight(Program& program, const Camera& camera, const Place& place, const Mat4& clip, const ShadowMap& map, Vec3 focus, int w, int h) {
        static constexpr Mat4 toTexture{{0.5f, 0, 0, 0, 0, 0.5f, 0, 0, 0, 0, 0.5f, 0, 0.5f, 0.5f, 0.5f, 1}}; // from -1 .. 1 to 0 .. 1
        glUseProgram(program.id);
        const LightSet &a = place.scenery, &b = place.movers ? *place.movers : place.scenery;
        const Vec3 sun[] = {Linear(a.sun, a.sunStrength), Linear(b.sun, b.sunStrength)},
                   above[] = {Linear(a.above, a.aboveStrength), Linear(b.above, b.aboveStrength)},
                   below[] = {Linear(a.below, a.belowStrength), Linear(b.below, b.belowStrength)};
        program.Set("viewProjection", clip);
        program.Set("eye", camera.GetTransform().Position());
        program.Set("toSun", Quat::Euler(place.pitch, place.yaw, 0) * Vec3{0, 0, -1});
        program.Set("sun", sun, 2);
        program.Set("above", above, 2);
        program.Set("below", below, 2);
        program.Set("fog", Linear(place.fog));
        program.Set("fogRange", Vec2{place.fogFrom, place.fogTo});
        program.Set("focus", focus);
        program.Set("pictureSize", Vec2{float(w), float(h)});
        program.Set("shadowMatrix", toTexture * map.FromWorld());
        const Rect& part = map.Part();
        glUniform4f(program.Place("shaded"), part.x, part.y, part.x + part.width, part.y + part.height);
        program.Set("shadowStrength", place.shadowStrength);
        glUniform1i(program.Place("shadowMap"), 0);
    }

    void SetHeavens(const Camera& camera, const Heavens& heavens, float sunYaw) {
        const Transform& eye = camera.GetTransform();
        const float up = std::tan(camera.FieldOfView() * DegToRad / 2);
        const Vec3 look[] = {eye.Right() * (up * camera.Aspect()), eye.Up() * up, eye.Forward()};
        glUniformMatrix3fv(_heavens.Place("look"), 1, GL_FALSE, &look[0].x);
        const auto set = [this](const char* name, const Color& color, float last) {
            glUniform4f(_heavens.Place(name), color.r, color.g, color.b, last);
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

    void Draw(const Camera& camera, GLuint frame, int w, int h, bool clear) {
        const RenderList& list = RenderList::Get();
        const Place& place = Atmosphere::Current();
        const Vec3 focus = camera.Target() ? camera.LooksAt() : Atmosphere::Focus();
        ShadowMap& map = _shadowMaps[camera.Target() ? 1 : 0][h > 800 ? 1 : 0]; // about a texel a pixel
        map.Aim(place, focus);
        const Mat4 clip = camera.Projection() * camera.View();

        glBindBuffer(GL_ARRAY_BUFFER, _instances);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.Instances().size_bytes()), list.Instances().data(), GL_STREAM_DRAW);
        glEnable(GL_DEPTH_TEST);
        glDepthMask(GL_TRUE);
        glDepthFunc(GL_LEQUAL);
        glFrontFace(GL_CW);
        glEnable(GL_CULL_FACE);
        glDisable(GL_BLEND);

        const bool isShaded = shadows && place.shadowStrength > 0;
        if (isShaded) {
            glCullFace(GL_BACK);
            glUseProgram(_depth.id);
            _depth.Set("viewProjection", map.FromWorld());
            glEnable(GL_POLYGON_OFFSET_FILL);
            glPolygonOffset(1.5f, 2);
            map.Draw(list, [this](const Batch& batch) { DrawBatch(batch, batch.mesh->ForShadow(), batch.all); });
            glDisable(GL_POLYGON_OFFSET_FILL);
        }

        glBindFramebuffer(GL_FRAMEBUFFER, frame);
        glViewport(0, 0, w, h);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, map.Texture());

        SetLight(_water[isShaded], camera, place, clip, map, focus, w, h);
        _water[isShaded].Set("time", float(std::fmod(Time::Now(), 3600.0)));
        SetLight(_ground[isShaded], camera, place, clip, map, focus, w, h);
        if (camera.opening > 0) SetOpening(_opened[isShaded], camera, place, clip, map, focus, w, h);
        SetLight(_solid[isShaded], camera, place, clip, map, focus, w, h);
        _solid[isShaded].Set("ink", 0);
        glCullFace(GL_BACK);
        for (const Batch& batch : list.Batches()) {
            const auto& solid = batch.mesh->givesWay && MayCover(*batch.mesh, camera) ? _opened : _solid;
            const auto& programs = batch.mesh->ground.empty() ? solid : batch.mesh->hasWater ? _water : _ground;
            glUseProgram(programs[isShaded].id);
            DrawBatch(batch, *batch.mesh, batch.seen);
        }
        SetLight(_ink, camera, place, clip, map, focus, w, h);
        const float line = place.inkWidth * 2 * std::tan(camera.PlainFieldOfView() * DegToRad / 2); // as wide on a car in any window
        _ink.Set("ink", line);
        _ink.Set("inkColor", Linear(place.ink));
        glCullFace(GL_FRONT);
        for (const Batch& batch : list.Batches())
            if (batch.hasInk && ink) DrawBatch(batch, *batch.mesh, batch.seen);

        glCullFace(GL_BACK);
        glDisable(GL_CULL_FACE);
        if (!clear) { // only where nothing stands in front
            const Vec3 upperEdge = camera.GetTransform().Forward() + camera.GetTransform().Up() * std::tan(camera.FieldOfView() * DegToRad / 2);
            const bool showsHeavens = place.heavens && upperEdge.y > 0; // never in play, where they would cost a lot and show nothing
            Program& program = showsHeavens ? _heavens : _sky;
            glUseProgram(program.id);
            const bool isBelowHorizon = place.heavens && !showsHeavens; // an upright window shows where the ground ends: in fog
            const Color &top = isBelowHorizon ? place.fog : place.sky, &bottom = isBelowHorizon ? place.fog : place.skyBelow;
            program.Set("top", Vec3{top.r, top.g, top.b});
            program.Set("bottom", Vec3{bottom.r, bottom.g, bottom.b});
            if (showsHeavens) SetHeavens(camera, *place.heavens, place.yaw);
            glBindVertexArray(_nothing);
            glDrawArrays(GL_TRIANGLES, 0, 3);
        }
        glEnable(GL_BLEND);
        glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glDepthMask(GL_FALSE);
        for (Program* program : {&_mark, &_ribbon}) {
            glUseProgram(program->id);
            program->Set("viewProjection", clip);
            program->Set("fogRange", Vec2{place.fogFrom, place.fogTo});
            program->Set("focus", focus);
        }
        if (!_isWarm && !camera.Target()) WarmUp(list, clip, line, isShaded);
        if (letters) glBindTexture(GL_TEXTURE_2D, letters());
        DrawMarks(list, true);
        DrawRibbons(list.Ribbons());
        if (!list.Subject().empty()) DrawOutline(list.Subject(), clip, line);
        glDisable(GL_DEPTH_TEST); // bars and texts stay readable behind houses
        DrawMarks(list, false);
        glEnable(GL_DEPTH_TEST);
        glDepthMask(GL_TRUE);
        glDisable(GL_BLEND);
        constexpr GLenum depth = GL_DEPTH_ATTACHMENT; // nobody reads it
        glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &depth);
    }

    /// Draws nothing with programs that are used now and then only. Some machines compile one when it is used, for the kind of texture
    /// that is bound, which would hold up a fight.
    void WarmUp(const RenderList& list, const Mat4& clip, float line, bool isShaded) {
        const auto batch = std::ranges::find_if(list.Batches(), [](const Batch& each) { return each.seen > 0 && each.mesh->ground.empty(); });
        if (batch == list.Batches().end()) return;
        _isWarm = true;
        glEnable(GL_SCISSOR_TEST);
        glScissor(0, 0, 0, 0);
        static constexpr RibbonVertex nowhere[3] = {};
        DrawRibbons(nowhere);
        DrawOutline(std::span(&*batch, 1), clip, line);
        glDisable(GL_BLEND);
        glDepthMask(GL_TRUE);
        glUseProgram(_opened[isShaded].id);
        DrawBatch(*batch, *batch->mesh, 1);
        glDepthMask(GL_FALSE);
        glEnable(GL_BLEND);
        glDisable(GL_SCISSOR_TEST);
    }

    static bool MayCover(const MeshData& mesh, const Camera& camera) {
        if (camera.opening <= 0 || !camera.Subject()) return false;
        const Vec3 place = camera.Subject()->Position();
        const Vec3 before = place + (camera.GetTransform().Position() - place).Normalized() * 3;
        const Bounds& bounds = mesh.bounds;
        return (before - Vec3{std::clamp(before.x, bounds.min.x, bounds.max.x), std::clamp(before.y, bounds.min.y, bounds.max.y),
                              std::clamp(before.z, bounds.min.z, bounds.max.z)})
                   .Length() < 3 + camera.opening;
    }

    void SetOpening(Program& program, const Camera& camera, const Place& place, const Mat4& clip, const ShadowMap& map, Vec3 focus, int w, int h) {
        if (!camera.Subject()) return;
        SetLight(program, camera, place, clip, map, focus, w, h);
        program.Set("ink", 0);
        const Vec3 subject = camera.Subject()->Position(), seen = camera.WorldToScreen(subject + Vec3{0, 0.4f, 0});
        const float unit = float(h) / 2 / (std::tan(camera.FieldOfView() * DegToRad / 2) * seen.z); // in pixels
        program.Set("subject", subject);
        program.Set("opening", Vec3{seen.x * float(w) / float(width), seen.y * float(h) / float(height), camera.opening * unit});
    }

    /// The subject's outline, wherever something else was drawn over it. Nothing needs the depth of the picture afterwards.
    void DrawOutline(std::span<const Batch> subject, const Mat4& clip, float line) {
        const auto draw = [&] {
            for (const Batch& batch : subject) DrawBatch(batch, *batch.mesh, batch.seen);
        };
        glDisable(GL_BLEND);
        glEnable(GL_CULL_FACE);
        // The inside becomes the background, on which no line is drawn
        glDepthMask(GL_TRUE);
        glDepthFunc(GL_ALWAYS);
        glDepthRangef(1, 1);
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        glCullFace(GL_BACK);
        glUseProgram(_depth.id);
        _depth.Set("viewProjection", clip);
        draw();
        glDepthMask(GL_FALSE);
        glDepthFunc(GL_GREATER);
        glDepthRangef(0, 1);
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        glCullFace(GL_FRONT);
        glUseProgram(_ink.id);
        _ink.Set("ink", 3 * line);
        _ink.Set("inkColor", Vec3{1, 0.92f, 0.78f});
        glEnable(GL_POLYGON_OFFSET_FILL);
        glPolygonOffset(0, -4000); // a quarter of a unit: what only touches it doesn't cover it
        draw();
        glDisable(GL_POLYGON_OFFSET_FILL);
        glDepthFunc(GL_LEQUAL);
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
    }

    void DrawRibbons(std::span<const RibbonVertex> corners) {
        if (corners.empty()) return;
        glUseProgram(_ribbon.id);
        glBindVertexArray(_ribbonArray);
        glBindBuffer(GL_ARRAY_BUFFER, _ribbons);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size_bytes()), corners.data(), GL_STREAM_DRAW);
        glDrawArrays(GL_TRIANGLES, 0, GLsizei(corners.size()));
    }

    /// Marks of order 0 lie below ribbons, the others above.
    void DrawMarks(const RenderList& list, bool below) {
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

    SDL_Window* _window = nullptr;
    SDL_GLContext _context = nullptr;
    bool _ownsWindow = false, _isWhole = false, _isWarm = false, _isSoftware = false;
    unsigned _calls = 0;
    Program _solid[2], _opened[2], _ground[2], _water[2]; // without and with shadows
    Program _ink, _depth, _mark, _ribbon, _sky, _heavens, _effect;
    GLuint _instances = 0, _nothing = 0, _markArray = 0, _marks = 0, _ribbonArray = 0, _ribbons = 0;
    ShadowMap _shadowMaps[2][2]; // of the screen and of targets, coarse and fine
    Effort _effort;
    Sight _sight;
    bool _isStill = false;
    double _coveredSince = 0; // real time
    Ref<Camera> _lastCamera;
    bool _isEmpty = false; // there is no camera
    std::chrono::steady_clock::time_point _lastShown;
    Surface _picture, _smooth, _targetSurface;
    GpuMeshes _meshes;
};

RenderTarget::RenderTarget(int width, int height, bool isClear, bool shrinks)
    : _width(width), _height(height), _isClear(isClear), _shrinks(shrinks) {}
RenderTarget::~RenderTarget() { Gpu::Free(*this); }

namespace Renderer {
bool Start(SDL_Window* window) {
    if (!Gpu::Get().Start(window)) return false;
    Frame::On(Frame::Stage::Draw, [] {
        if (Gpu::Get().drawing || !Gpu::Get().takers.empty()) Gpu::Get().DrawInTime();
    });
    Frame::On(Frame::Stage::Input, [] { Gpu::Get().Measure(); });
    Gpu::Get().Measure();
    return true;
}

void SetDrawing(bool drawing) { Gpu::Get().drawing = drawing; }

bool StartOffscreen(int width, int height, bool isWhole) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        Log::Error("There is no way to draw without a display: {}", SDL_GetError());
        return false;
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, width, height, SDL_WINDOW_OPENGL);
    if (!window) {
        Log::Error("There is no way to draw without a display: {}", SDL_GetError());
        return false;
    }
    Gpu::Get().OwnWindow(isWhole);
    return Start(window);
}

void Stop() { Gpu::Get().Stop(); }
bool IsRunning() { return Gpu::Get().running; }
int Width() { return Gpu::Get().width ? Gpu::Get().width : 1920; }
int Height() { return Gpu::Get().height ? Gpu::Get().height : 1080; }
void SetScale(float scale) { Gpu::Get().scale = std::clamp(scale, 0.1f, 1.0f); }
float Scale() { return Gpu::Get().scale; }
void SetShadows(bool shadows) {
    Gpu::Get().shadows = shadows;
    Gpu::Get().isChanged = true;
}
void SetInk(bool ink) {
    Gpu::Get().ink = ink;
    Gpu::Get().isChanged = true;
}
void TellCovered() { Gpu::Get().isCovered = true; }
void TellChanged() { Gpu::Get().mustShow = true; }
void SetLetters(unsigned (*texture)()) { Gpu::Get().letters = texture; }

Event<>& onOverlay() {
    static Event<> event;
    return event;
}

void TakeShown(std::function<void(const std::vector<uint8_t>& pixels, int width, int height)> taker) {
    if (IsRunning()) Gpu::Get().takers.push_back(std::move(taker));
    else taker({}, 0, 0);
}

std::vector<uint8_t> ReadPicture(int& width, int& height) {
    Gpu& gpu = Gpu::Get();
    width = height = 0;
    if (!gpu.running) return {};
    gpu.keepPicture = true;
    gpu.DrawFrame();
    width = gpu.width;
    height = gpu.height;
    return ToRows(gpu.picture, width, height);
}

std::vector<uint8_t> ReadPicture(const RenderTarget& target, int& width, int& height) {
    width = target.Width();
    height = target.Height();
    return Gpu::Get().Read(target);
}

Counts LastCounts() { return RenderList::Get().Count(Gpu::Get().shadows, Gpu::Get().ink); }
void Prepare(const Camera& camera) { RenderList::Get().Build(camera); }
void DrawNow(Camera& camera) {
    if (camera.Target()) Gpu::Get().DrawTarget(camera, *camera.Target());
}

std::shared_ptr<RenderTarget> TakePicture(const Camera& camera) {
    auto picture = std::make_shared<RenderTarget>(Width(), Height(), false);
    Gpu::Get().DrawTarget(camera, *picture);
    return picture;
}
}
