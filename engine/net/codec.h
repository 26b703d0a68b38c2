#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Encryption, compression and encoding of network messages. Strings hold raw bytes; an empty optional means corrupt input.
namespace Codec {
/// AES-256 in CBC mode with PKCS #7 padding. The key has 32 bytes, the vector 16.
std::optional<std::string> Encrypt(std::string_view bytes, std::string_view key, std::string_view vector);
std::optional<std::string> Decrypt(std::string_view bytes, std::string_view key, std::string_view vector);

/// Raw deflate, without a header or a checksum.
std::string Deflate(std::string_view bytes);
/// Also returns nothing when the result would be longer than `maxBytes`.
std::optional<std::string> Inflate(std::string_view bytes, size_t maxBytes);

/// UTF-8 to little-endian UTF-16, and back. Invalid input becomes the replacement character.
std::string ToUtf16(std::string_view text);
std::string FromUtf16(std::string_view bytes);

std::string RandomBytes(size_t count);
std::string Digest(std::string_view bytes); ///< SHA-256, 32 bytes
std::string ToHex(std::string_view bytes);
std::optional<std::string> FromHex(std::string_view text);
}
