#include "engine/render/gpu_meshes.h"

#include "engine/render/program.h"

#include <cstddef>

void Attribute(GLuint location, int size, GLenum type, bool normalized, size_t stride, size_t offset, GLuint divisor) {
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location, size, type, normalized, GLsizei(stride), reinterpret_cast<const void*>(offset));
    glVertexAttribDivisor(location, divisor);
}

GpuMesh& GpuMeshes::Get(const MeshData& data) {
    GpuMesh& mesh = _meshes[data.id];
    mesh.unused = 0;
    if (mesh.array) return mesh;
    glGenVertexArrays(1, &mesh.array);
    glBindVertexArray(mesh.array);
    glGenBuffers(1, &mesh.vertexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, mesh.vertexBuffer);
    if (data.ground.empty()) {
        constexpr size_t size = sizeof(MeshVertex);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(data.vertices.size() * size), data.vertices.data(), GL_STATIC_DRAW);
        Attribute(0, 3, GL_FLOAT, false, size, offsetof(MeshVertex, position), 0);
        Attribute(1, 3, GL_FLOAT, false, size, offsetof(MeshVertex, normal), 0);
        Attribute(2, 4, GL_UNSIGNED_BYTE, true, size, offsetof(MeshVertex, color), 0);
        Attribute(3, 4, GL_UNSIGNED_BYTE, true, size, offsetof(MeshVertex, occlusion), 0);
    } else {
        constexpr size_t size = sizeof(GroundVertex);
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(data.ground.size() * size), data.ground.data(), GL_STATIC_DRAW);
        Attribute(0, 3, GL_FLOAT, false, size, offsetof(GroundVertex, position), 0);
        Attribute(1, 3, GL_FLOAT, false, size, offsetof(GroundVertex, normal), 0);
        Attribute(2, 4, GL_UNSIGNED_BYTE, true, size, offsetof(GroundVertex, inside), 0);
        Attribute(3, 4, GL_UNSIGNED_BYTE, true, size, offsetof(GroundVertex, outside), 0);
        Attribute(10, 3, GL_FLOAT, false, size, offsetof(GroundVertex, edge), 0);
        Attribute(11, 4, GL_UNSIGNED_BYTE, true, size, offsetof(GroundVertex, occlusion), 0);
    }
    glGenBuffers(1, &mesh.indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(data.indices.size() * 4), data.indices.data(), GL_STATIC_DRAW);
    mesh.count = int(data.indices.size());
    WarmUpVertexArray(4); // location of the first per-instance attribute
    return mesh;
}

void GpuMeshes::DropUnused() {
    for (auto mesh = _meshes.begin(); mesh != _meshes.end();) {
        if (++mesh->second.unused < 600) {
            ++mesh;
            continue;
        }
        glDeleteVertexArrays(1, &mesh->second.array);
        glDeleteBuffers(1, &mesh->second.vertexBuffer);
        glDeleteBuffers(1, &mesh->second.indexBuffer);
        mesh = _meshes.erase(mesh);
    }
}
