#include "engine/render/shadow_map.h"

#include "engine/core/hash.h"
#include "engine/render/atmosphere.h"
#include "engine/render/surface.h"

#include <algorithm>
#include <utility>

namespace {
constexpr int Square = 64; // texels; size of the squares that are restored from the cached map

struct Sphere {
    Vec3 center;
    float radius;
};
Sphere BoundingSphere(const Instance& instance, const MeshData& mesh) {
    const Vec3 center = mesh.bounds.Center();
    const auto row = [&](int i) {
        const float* r = instance.rows + i * 4;
        return r[0] * center.x + r[1] * center.y + r[2] * center.z + r[3];
    };
    const auto square = [&](int i) {
        const float *a = instance.rows + i, *b = a + 4, *c = b + 4;
        return *a * *a + *b * *b + *c * *c;
    };
    return {{row(0), row(1), row(2)}, mesh.bounds.Size().Length() * 0.5f * std::sqrt(std::max({square(0), square(1), square(2)}))};
}

bool IsOnMap(const Batch& batch, bool isStatic) { return batch.castsShadow && batch.isStatic == isStatic && batch.mesh->ground.empty(); }

template<class Action> void ForEachInstance(const RenderList& list, bool isStatic, const Action& action) {
    for (const Batch& batch : list.Batches())
        if (IsOnMap(batch, isStatic))
            for (const Instance& instance : list.Instances().subspan(size_t(batch.first), size_t(batch.count))) action(*batch.mesh, instance);
}
}

void ShadowMap::Aim(const Place& place, Vec3 focus) {
    const Quat sun = Quat::Euler(place.pitch, place.yaw, 0);
    // Moves the map in whole texels, so that shadow edges don't shimmer while the camera moves.
    const float texel = place.shadowWidth / float(_texels), room = place.shadowWidth * Margin;
    Vec3 center = sun.Inverse() * focus;
    center = {std::floor(center.x / texel) * texel, std::floor(center.y / texel) * texel, center.z};
    const Vec3 offset = center - _center;
    if (!(sun == _sun) || place.shadowWidth != _width || std::max({std::abs(offset.x), std::abs(offset.y), std::abs(offset.z)}) > room) {
        _sun = sun;
        _width = place.shadowWidth;
        _center = center;
        _staticChecksum = 0;
        Mat4 projection;
        projection.m[0] = projection.m[5] = 2 / (_width * (1 + 2 * Margin));
        projection.m[10] = 1.0f / 45;
        _fromWorld = projection * Mat4::FromPose(Pose{sun * center, sun}.Inverse());
    }
    constexpr float Edge = 0.01f;
    const float fraction = (1 - 2 * Edge) / (1 + 2 * Margin);
    const Vec3 seen = _fromWorld.TransformPoint(sun * center);
    _part = {(seen.x + 1 - fraction) / 2, (seen.y + 1 - fraction) / 2, fraction, fraction};
}

void ShadowMap::Draw(const RenderList& list, const std::function<void(const Batch&)>& draw) {
    const uint64_t staticChecksum = StaticChecksum(list);
    const auto drawAll = [&](bool isStatic) {
        for (const Batch& batch : list.Batches())
            if (IsOnMap(batch, isStatic)) draw(batch);
    };
    if (staticChecksum && staticChecksum != _staticChecksum) {
        Begin(_cached, true);
        drawAll(true);
        _covered.assign(size_t(_size / Square * (_size / Square)), 1);
    }
    _staticChecksum = staticChecksum;
    Begin(_shown, !staticChecksum);
    if (staticChecksum) Restore();
    drawAll(false);
    MarkCovered(list);
}

void ShadowMap::Begin(Layer& layer, bool isEmpty) const {
    if (!layer.framebuffer) {
        layer.texture = MakeTexture(GL_DEPTH_COMPONENT24, _size, _size);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        glGenFramebuffers(1, &layer.framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, layer.framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, layer.texture, 0);
        const GLenum none = GL_NONE;
        glDrawBuffers(1, &none);
        glReadBuffer(GL_NONE);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, layer.framebuffer);
    glViewport(0, 0, _size, _size);
    if (isEmpty) glClear(GL_DEPTH_BUFFER_BIT);
}

/// Returns a checksum of the static objects on the map and of their positions, independent of their order; 0 if there are none. Ignores
/// objects outside the map: they enter and leave the list whenever the focus moves.
uint64_t ShadowMap::StaticChecksum(const RenderList& list) const {
    const Vec3 center = _sun * _center;
    const float reach = _width * (0.5f + Margin);
    uint64_t checksum = 0;
    ForEachInstance(list, true, [&](const MeshData& mesh, const Instance& instance) {
        const Sphere sphere = BoundingSphere(instance, mesh);
        if ((sphere.center - center).Flat().Length() > reach + sphere.radius) return; // the object is off the map
        checksum += Hash({reinterpret_cast<const char*>(instance.rows), sizeof instance.rows}, mesh.id * 1099511628211ull);
    });
    return checksum;
}

/// Marks the squares that dynamic objects cover.
void ShadowMap::MarkCovered(const RenderList& list) {
    const int squares = _size / Square;
    const float scale = float(squares) / 2, unit = scale * 2 / (_width * (1 + 2 * Margin));
    _covered.assign(size_t(squares * squares), 0);
    ForEachInstance(list, false, [&](const MeshData& mesh, const Instance& instance) {
        const Sphere sphere = BoundingSphere(instance, mesh);
        const Vec3 seen = (_fromWorld.TransformPoint(sphere.center) + Vec3::One()) * scale;
        const float radius = sphere.radius * unit + 0.05f; // with a margin of a few texels
        const auto square = [&](float coordinate) { return int(std::clamp(coordinate, 0.0f, float(squares))); };
        const int x0 = square(seen.x - radius), x1 = square(seen.x + radius + 1);
        for (int y = square(seen.y - radius); y < square(seen.y + radius + 1); ++y)
            std::fill(_covered.begin() + y * squares + x0, _covered.begin() + y * squares + x1, 1);
    });
}

/// Copies the squares marked in the last frame from the cached map.
void ShadowMap::Restore() {
    const int squares = _size / Square;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _cached.framebuffer);
    for (int y = 0; y < squares; ++y) {
        const auto row = _covered.begin() + y * squares, end = row + squares;
        for (auto from = std::find(row, end, 1); from != end;) {
            const auto to = std::find(from, end, 0);
            const int x0 = int(from - row) * Square, x1 = int(to - row) * Square, y0 = y * Square, y1 = y0 + Square;
            glBlitFramebuffer(x0, y0, x1, y1, x0, y0, x1, y1, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
            from = std::find(to, end, 1);
        }
    }
}
