#include "engine/core/files.h"
#include "engine/core/log.h"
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

std::vector<uint8_t> ToRows(const std::vector<uint8_t>& shown, int width, int height) {
    std::vector<uint8_t> rows;
    rows.reserve(size_t(width) * size_t(height) * 3);
    for (int y = height; y-- > 0;)
        for (int x = 0; x < width; ++x) {
            const uint8_t* pixel = &shown[(size_t(y) * size_t(width) + size_t(x)) * 4];
            rows.insert(rows.end(), pixel, pixel + 3);
        }
    return rows;
}

void SaveNextFrame(const std::filesystem::path& file) {
    CaptureNextFrame([file](const std::vector<uint8_t>& shown, int width, int height) {
        const std::string png = ToPng(ToRows(shown, width, height), width, height);
        if (png.empty() || !Files::Write(file, png)) Log::Error("{} can't be written", file.string());
    });
}

bool SaveCurrentFrame(const std::filesystem::path& file) {
    int width = 0, height = 0;
    const auto rows = ReadPixels(width, height);
    const std::string png = ToPng(rows, width, height);
    return !png.empty() && Files::Write(file, png);
}
}
