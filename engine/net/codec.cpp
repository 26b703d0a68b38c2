#include "engine/net/codec.h"

#include "engine/core/text.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

#include <cstdint>
#include <memory>
#include <stdexcept>

namespace Codec {
namespace {
const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::optional<std::string> Cipher(std::string_view bytes, std::string_view key, std::string_view vector, bool encrypts) {
    if (key.size() != 32 || vector.size() != 16 || bytes.size() > size_t(INT32_MAX) - 32) return std::nullopt;
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string out(bytes.size() + 16, '\0');
    auto* target = reinterpret_cast<unsigned char*>(out.data());
    int size = 0, rest = 0;
    const bool ok = EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Bytes(key), Bytes(vector), encrypts) &&
                    EVP_CipherUpdate(cipher.get(), target, &size, Bytes(bytes), int(bytes.size())) &&
                    EVP_CipherFinal_ex(cipher.get(), target + size, &rest);
    if (!ok) return std::nullopt;
    out.resize(size_t(size + rest));
    return out;
}

void AppendUnit(std::string& out, uint32_t unit) {
    out += char(unit & 255);
    out += char(unit >> 8);
}

void AppendUtf8(std::string& out, uint32_t codepoint) {
    if (codepoint < 0x80) out += char(codepoint);
    else if (codepoint < 0x800) {
        out += char(0xC0 | codepoint >> 6);
        out += char(0x80 | (codepoint & 63));
    } else if (codepoint < 0x10000) {
        out += char(0xE0 | codepoint >> 12);
        out += char(0x80 | (codepoint >> 6 & 63));
        out += char(0x80 | (codepoint & 63));
    } else {
        out += char(0xF0 | codepoint >> 18);
        out += char(0x80 | (codepoint >> 12 & 63));
        out += char(0x80 | (codepoint >> 6 & 63));
        out += char(0x80 | (codepoint & 63));
    }
}

constexpr uint32_t Replacement = 0xFFFD;
}

std::optional<std::string> Encrypt(std::string_view bytes, std::string_view key, std::string_view vector) { return Cipher(bytes, key, vector, true); }
std::optional<std::string> Decrypt(std::string_view bytes, std::string_view key, std::string_view vector) {
    return Cipher(bytes, key, vector, false);
}

std::string Deflate(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY) != Z_OK) throw std::bad_alloc();
    std::string out(deflateBound(&stream, uLong(bytes.size())), '\0');
    stream.next_in = const_cast<unsigned char*>(Bytes(bytes));
    stream.avail_in = uInt(bytes.size());
    stream.next_out = reinterpret_cast<unsigned char*>(out.data());
    stream.avail_out = uInt(out.size());
    deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}

std::optional<std::string> Inflate(std::string_view bytes, size_t maxBytes) {
    z_stream stream{};
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) throw std::bad_alloc();
    stream.next_in = const_cast<unsigned char*>(Bytes(bytes));
    stream.avail_in = uInt(bytes.size());
    std::string out;
    int result = Z_OK;
    while (result == Z_OK && out.size() <= maxBytes) {
        char piece[16384];
        stream.next_out = reinterpret_cast<unsigned char*>(piece);
        stream.avail_out = sizeof piece;
        result = inflate(&stream, Z_NO_FLUSH);
        out.append(piece, sizeof piece - stream.avail_out);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || out.size() > maxBytes) return std::nullopt;
    return out;
}

std::string ToUtf16(std::string_view text) {
    std::string out;
    out.reserve(text.size() * 2);
    while (!text.empty()) {
        const uint32_t codepoint = TakeCharacter(text);
        if (codepoint < 0x10000) AppendUnit(out, codepoint);
        else {
            AppendUnit(out, 0xD800 + ((codepoint - 0x10000) >> 10));
            AppendUnit(out, 0xDC00 + ((codepoint - 0x10000) & 1023));
        }
    }
    return out;
}

std::string FromUtf16(std::string_view bytes) {
    std::string out;
    out.reserve(bytes.size() / 2);
    const auto unit = [&](size_t i) { return i + 1 < bytes.size() ? uint32_t(uint8_t(bytes[i]) | uint8_t(bytes[i + 1]) << 8) : 0; };
    for (size_t i = 0; i + 1 < bytes.size(); i += 2) {
        uint32_t codepoint = unit(i);
        const uint32_t next = unit(i + 2);
        if (codepoint >= 0xD800 && codepoint < 0xDC00 && next >= 0xDC00 && next < 0xE000) {
            codepoint = 0x10000 + ((codepoint - 0xD800) << 10) + (next - 0xDC00);
            i += 2;
        } else if (codepoint >= 0xD800 && codepoint < 0xE000) {
            codepoint = Replacement;
        }
        AppendUtf8(out, codepoint);
    }
    return out;
}

std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(count)) != 1) throw std::runtime_error("there is no randomness");
    return bytes;
}

std::string Digest(std::string_view bytes) {
    std::string digest(32, '\0');
    EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_sha256(), nullptr);
    return digest;
}

std::string ToHex(std::string_view bytes) {
    std::string text;
    for (const char byte : bytes) {
        text += "0123456789abcdef"[uint8_t(byte) >> 4];
        text += "0123456789abcdef"[uint8_t(byte) & 15];
    }
    return text;
}

std::optional<std::string> FromHex(std::string_view text) {
    static constexpr std::string_view Digits = "0123456789abcdef";
    std::string bytes;
    for (size_t i = 0; i < text.size(); i += 2) {
        const size_t high = Digits.find(text[i]), low = i + 1 < text.size() ? Digits.find(text[i + 1]) : std::string_view::npos;
        if (high == std::string_view::npos || low == std::string_view::npos) return std::nullopt;
        bytes += char(high << 4 | low);
    }
    return bytes;
}
}
