#include "engine/core/files.h"
#include "engine/render/renderer.h"

#include <png.h>

namespace Renderer {
std::string ToPng(const std::vector<uint8_t>& rows, int width, int height) {
    if (width <= 0 || height <= 0 || rows.size() != size_t(width) * size_t(height) * 3) return {};
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGB;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, rows.data(), 0, nullptr)) return {};
    file.resize(size);
    return file;
}

bool SavePicture(const std::filesystem::path& file) {
    int width = 0, height = 0;
    const auto rows = ReadPicture(width, height);
    const std::string png = ToPng(rows, width, height);
    return !png.empty() && Files::Write(file, png);
}
}
