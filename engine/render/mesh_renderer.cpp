#include "engine/render/mesh_renderer.h"

#include "engine/render/render_list.h"

#include <algorithm>

COMPONENT(MeshRenderer)

void MeshRenderer::SetMesh(Mesh mesh) { _mesh = std::move(mesh); }

void MeshRenderer::OnEnabled() {
    auto& all = RenderList::Get().meshes;
    _place = int(all.size());
    all.push_back(this);
}

void MeshRenderer::OnDisabled() {
    auto& all = RenderList::Get().meshes;
    all.back()->_place = _place;
    all[size_t(_place)] = all.back();
    all.pop_back();
    _place = -1;
}

bool MeshRenderer::StandsAt(const Mat4& transform) {
    constexpr int Settled = 30;
    if (std::ranges::equal(_stood.m, transform.m)) return _stoodFor >= Settled || ++_stoodFor >= Settled;
    _stood = transform;
    _stoodFor = 0;
    return false;
}

bool MeshRenderer::Animate(AnimatedProperty property, AnimatedValue& value) {
    switch (property) {
    case AnimatedProperty::Color: return value.Take(look.tint);
    case AnimatedProperty::Fill: return value.Take(look.flash);
    default: return false;
    }
}
