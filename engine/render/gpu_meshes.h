#pragma once

#include "engine/render/mesh_data.h"

#include <epoxy/gl.h>

#include <unordered_map>

/// Describes a vertex attribute in the bound buffer to OpenGL. With a divisor of 1 it advances per instance, not per vertex.
void Attribute(GLuint location, int size, GLenum type, bool normalized, size_t stride, size_t offset, GLuint divisor);

struct GpuMesh {
    GLuint array = 0, vertexBuffer = 0, indexBuffer = 0;
    int count = 0;
    int unused = 0; ///< frames since it was last drawn
};

/// Meshes in GPU memory, by `MeshData::id`.
class GpuMeshes {
public:
    /// Returns a mesh in GPU memory, and uploads it first if necessary.
    GpuMesh& Get(const MeshData& data);
    /// Call after each frame that was drawn: deletes meshes that haven't been drawn for a while.
    void DropUnused();
    /// Call when the OpenGL context is destroyed, and the meshes with it.
    void Forget() { _meshes.clear(); }

private:
    std::unordered_map<uint32_t, GpuMesh> _meshes;
};
