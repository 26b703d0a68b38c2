#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string_view>

// x right, y up, z forward. Angles are in degrees, and rotations apply in this order: roll, pitch, yaw. Positive yaw turns right,
// positive pitch lowers the nose. One unit is about half a car's length.

constexpr float Pi = 3.14159265358979323846f;
constexpr float DegToRad = Pi / 180;
constexpr float RadToDeg = 180 / Pi;

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float k) const { return {x * k, y * k}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(float k) const { return {x / k, y / k}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float k) { return *this = *this * k; }
    constexpr bool operator==(const Vec2&) const = default;
    float Length() const { return std::hypot(x, y); }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    static constexpr Vec3 Up() { return {0, 1, 0}; }
    static constexpr Vec3 Right() { return {1, 0, 0}; }
    static constexpr Vec3 Forward() { return {0, 0, 1}; }
    static constexpr Vec3 One() { return {1, 1, 1}; }

    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3 operator*(float k) const { return {x * k, y * k, z * k}; }
    constexpr Vec3 operator*(Vec3 o) const { return {x * o.x, y * o.y, z * o.z}; } // per component
    constexpr Vec3 operator/(float k) const { return {x / k, y / k, z / k}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float k) { return *this = *this * k; }
    constexpr bool operator==(const Vec3&) const = default;

    constexpr float SqrLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SqrLength()); }
    /// The same direction with length 1; the zero vector stays zero.
    Vec3 Normalized() const {
        const float length = Length();
        return length > 1e-5f ? *this / length : Vec3{};
    }
    constexpr Vec3 Flat() const { return {x, 0, z}; }
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }
};

constexpr Vec3 operator*(float k, Vec3 v) { return v * k; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }

inline float Clamp01(float v) { return v < 0 ? 0 : v > 1 ? 1 : v; }
/// Interpolates from `a` (t = 0) to `b` (t = 1); t is clamped.
inline float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
inline Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * Clamp01(t); }
inline Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * Clamp01(t); }
/// Moves `from` toward `to` by at most `step`, without overshooting.
float MoveTowards(float from, float to, float step);
Vec3 MoveTowards(Vec3 from, Vec3 to, float step);
/// The smaller angle between two directions, 0 to 180; 0 when either has no length.
float Angle(Vec3 a, Vec3 b);
/// `Angle` with a sign: positive if `b` is clockwise from `a` when `axis` points at the viewer. For the up axis, that is to the right.
float SignedAngle(Vec3 a, Vec3 b, Vec3 axis);
/// Wraps an angle to the range of -180 to 180.
float WrapAngle(float degrees);

struct Quat {
    float x = 0, y = 0, z = 0, w = 1;

    static Quat Euler(Vec3 degrees); // x pitch, y yaw, z roll
    static Quat Euler(float pitch, float yaw, float roll) { return Euler(Vec3{pitch, yaw, roll}); }
    static Quat AngleAxis(float degrees, Vec3 axis);
    /// The rotation that looks along `forward`. If `forward` has no length, returns the identity.
    static Quat Look(Vec3 forward, Vec3 up = Vec3::Up());
    static Quat FromTo(Vec3 from, Vec3 to);

    Quat operator*(const Quat& o) const;
    Vec3 operator*(Vec3 v) const;
    constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
    constexpr bool operator==(const Quat&) const = default;
    Quat Normalized() const;
    /// Pitch, yaw and roll, each 0 to 360.
    Vec3 ToEuler() const;
    bool IsFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z) && std::isfinite(w); }
};

Quat Slerp(const Quat& a, const Quat& b, float t);
float Angle(const Quat& a, const Quat& b);

struct Pose {
    Vec3 position;
    Quat rotation;

    Vec3 operator*(Vec3 point) const { return position + rotation * point; }
    Pose operator*(const Pose& local) const { return {*this * local.position, rotation * local.rotation}; }
    Pose Inverse() const { return {rotation.Inverse() * -position, rotation.Inverse()}; }
    constexpr bool operator==(const Pose&) const = default;
};

/// sRGB color and opacity, each component 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    /// `rgb` is written as 0xRRGGBB.
    static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr bool operator==(const Color&) const = default;
    /// Converts sRGB to linear light, which the renderer computes with.
    Color Linear() const;
};

inline Color Lerp(Color a, Color b, float t) {
    t = Clamp01(t);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

struct Rect {
    float x = 0, y = 0, width = 0, height = 0; // x, y: lower left corner

    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool operator==(const Rect&) const = default;
};

struct Bounds {
    Vec3 min, max;

    Vec3 Center() const { return (min + max) * 0.5f; }
    Vec3 Size() const { return max - min; }
    void Add(Vec3 p) {
        min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
    }
};

/// Column-major, as OpenGL expects.
struct Mat4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Mat4 FromPose(const Pose& pose, Vec3 scale = Vec3::One());
    Mat4 operator*(const Mat4& o) const;
    Vec3 TransformPoint(Vec3 p) const;
    Vec3 TransformDirection(Vec3 v) const;
    Mat4 Inverse() const;
};

/// Hashes a name to the id by which animator parameters, materials and sounds are found.
constexpr uint32_t NameId(std::string_view name) {
    uint32_t hash = 2166136261u;
    for (const char c : name) hash = (hash ^ uint8_t(c)) * 16777619u;
    return hash;
}

/// Truncates toward zero. Numbers out of range become the nearest limit, NaN becomes 0.
int ToInt(double value);
