#pragma once

#include "engine/render/mesh_data.h"

#include <epoxy/gl.h>

#include <unordered_map>

/// Tells the graphics library where a shader's input lies in the buffer that is bound now. With a divisor of 1 it goes on with
/// each copy, not with each corner.
void Attribute(GLuint place, int size, GLenum type, bool normalized, size_t stride, size_t offset, GLuint divisor);

struct GpuMesh {
    GLuint array = 0, corners = 0, indices = 0;
    int count = 0;
    int unused = 0; ///< pictures since it was drawn last
};

/// The graphics processor's copies of meshes, by the id of their data.
class GpuMeshes {
public:
    /// Sends it when it isn't there.
    GpuMesh& Get(const MeshData& data);
    /// After each picture: deletes those that nobody has drawn for a while.
    void DropUnused();
    /// They are gone with their context.
    void Forget() { _meshes.clear(); }

private:
    std::unordered_map<uint32_t, GpuMesh> _meshes;
};
