#include "engine/render/mesh_renderer.h"

#include "engine/render/render_list.h"

#include <algorithm>

COMPONENT(MeshRenderer)

void MeshRenderer::SetMesh(Mesh mesh) { _mesh = std::move(mesh); }

void MeshRenderer::OnEnabled() {
    auto& all = RenderList::Get().meshes;
    _index = int(all.size());
    all.push_back(this);
}

void MeshRenderer::OnDisabled() {
    auto& all = RenderList::Get().meshes;
    all.back()->_index = _index;
    all[size_t(_index)] = all.back();
    all.pop_back();
    _index = -1;
}

bool MeshRenderer::IsStaticAt(const Mat4& transform) {
    constexpr int Settled = 30;
    if (std::ranges::equal(_lastTransform.m, transform.m)) return _staticFrames >= Settled || ++_staticFrames >= Settled;
    _lastTransform = transform;
    _staticFrames = 0;
    return false;
}

bool MeshRenderer::Animate(AnimatedProperty property, AnimatedValue& value) {
    switch (property) {
    case AnimatedProperty::Color: return value.Take(material.tint);
    case AnimatedProperty::Fill: return value.Take(material.flash);
    default: return false;
    }
}
