#include "engine/render/mesh_renderer.h"

#include "engine/render/render_list.h"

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

bool MeshRenderer::GetAnimated(AnimatedProperty property, Color& value) const {
    if (property == AnimatedProperty::Color) value = look.tint;
    else if (property == AnimatedProperty::Fill) value = {look.flash, 0, 0, 0};
    else return false;
    return true;
}

bool MeshRenderer::SetAnimated(AnimatedProperty property, const Color& value) {
    if (property == AnimatedProperty::Color) look.tint = value;
    else if (property == AnimatedProperty::Fill) look.flash = value.r;
    else return false;
    return true;
}
