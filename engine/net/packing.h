#pragma once

#include <optional>
#include <string>
#include <string_view>

/// How messages are packed for the way. Texts hold bytes; none when the bytes are damaged.
namespace Packing {
/// AES-256 in CBC mode with PKCS #7 padding. The key has 32 bytes, the vector 16.
std::optional<std::string> Encrypt(std::string_view bytes, std::string_view key, std::string_view vector);
std::optional<std::string> Decrypt(std::string_view bytes, std::string_view key, std::string_view vector);

/// Raw deflate, without a head or a checksum.
std::string Deflate(std::string_view bytes);
/// Also none when it would grow beyond `maxBytes`.
std::optional<std::string> Inflate(std::string_view bytes, size_t maxBytes);

/// UTF-8 to UTF-16, little end first, and back. What is no character becomes the replacement sign.
std::string ToUtf16(std::string_view text);
std::string FromUtf16(std::string_view bytes);

std::string RandomBytes(size_t count);
std::string Digest(std::string_view bytes); ///< 32 bytes that nobody can forge, SHA-256
std::string ToHex(std::string_view bytes);
std::optional<std::string> FromHex(std::string_view text);
}
