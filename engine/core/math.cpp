#include "engine/core/math.h"

#include <limits>

float MoveTowards(float from, float to, float step) {
    const float gap = to - from;
    return std::abs(gap) <= step ? to : from + std::copysign(step, gap);
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
    const Vec3 gap = to - from;
    const float length = gap.Length();
    return length <= step || length == 0 ? to : from + gap * (step / length);
}

float Angle(Vec3 a, Vec3 b) {
    const float lengths = std::sqrt(a.SqrLength() * b.SqrLength());
    if (lengths < 1e-15f) return 0;
    return std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * RadToDeg;
}

float SignedAngle(Vec3 a, Vec3 b, Vec3 axis) {
    const float angle = Angle(a, b);
    return Dot(axis, Cross(a, b)) < 0 ? -angle : angle;
}

float WrapAngle(float degrees) {
    const float turned = std::fmod(degrees + 180, 360.0f);
    return turned < 0 ? turned + 180 : turned - 180;
}

Quat Quat::AngleAxis(float degrees, Vec3 axis) {
    const Vec3 n = axis.Normalized() * std::sin(degrees * DegToRad / 2);
    return {n.x, n.y, n.z, std::cos(degrees * DegToRad / 2)};
}

Quat Quat::Euler(Vec3 degrees) {
    // Sine and cosine of half an angle. The product of the quaternions for yaw, pitch and roll is written out below, component by
    // component. Most rotations are about a single axis, so an angle of 0 skips the computation.
    struct Half {
        float sin = 0, cos = 1;
        explicit Half(float degrees) {
            if (degrees == 0) return;
            sin = std::sin(degrees * DegToRad / 2);
            cos = std::cos(degrees * DegToRad / 2);
        }
    };
    const Half yaw(degrees.y), pitch(degrees.x), roll(degrees.z);
    const Quat ahead{yaw.cos * pitch.sin, yaw.sin * pitch.cos, -yaw.sin * pitch.sin, yaw.cos * pitch.cos};
    return {ahead.x * roll.cos + ahead.y * roll.sin, ahead.y * roll.cos - ahead.x * roll.sin, ahead.w * roll.sin + ahead.z * roll.cos,
            ahead.w * roll.cos - ahead.z * roll.sin};
}

Quat Quat::Look(Vec3 forward, Vec3 up) {
    const Vec3 z = forward.Normalized();
    if (z == Vec3{}) return {};
    Vec3 x = Cross(up, z).Normalized();
    if (x == Vec3{}) x = Cross(std::abs(z.y) > 0.9f ? Vec3{0, 0, z.y > 0 ? -1.0f : 1.0f} : Vec3::Up(), z).Normalized();
    const Vec3 y = Cross(z, x);
    const float trace = x.x + y.y + z.z;
    Quat q;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        q = {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    } else if (x.x > y.y && x.x > z.z) {
        const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        q = {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    } else if (y.y > z.z) {
        const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        q = {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    } else {
        const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
        q = {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
    }
    return q.Normalized();
}

Quat Quat::FromTo(Vec3 from, Vec3 to) {
    const Vec3 a = from.Normalized(), b = to.Normalized();
    const float dot = Dot(a, b);
    if (dot < -0.99999f) {
        const Vec3 side = std::abs(a.x) < 0.9f ? Cross(a, Vec3::Right()) : Cross(a, Vec3::Up());
        return AngleAxis(180, side);
    }
    const Vec3 c = Cross(a, b);
    return Quat{c.x, c.y, c.z, 1 + dot}.Normalized();
}

Quat Quat::operator*(const Quat& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x, w * o.z + x * o.y - y * o.x + z * o.w,
            w * o.w - x * o.x - y * o.y - z * o.z};
}

Vec3 Quat::operator*(Vec3 v) const {
    const Vec3 u{x, y, z};
    const Vec3 t = Cross(u, v) * 2;
    return v + t * w + Cross(u, t);
}

Quat Quat::Normalized() const {
    const float length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 1e-12f ? Quat{x / length, y / length, z / length, w / length} : Quat{};
}

Vec3 Quat::ToEuler() const {
    const auto positive = [](float radians) {
        const float degrees = radians * RadToDeg;
        return degrees < 0 ? degrees + 360 : degrees;
    };
    const float sinPitch = std::clamp(2 * (w * x - y * z), -1.0f, 1.0f);
    if (std::abs(sinPitch) > 0.99999f) return {positive(std::asin(sinPitch)), positive(2 * std::atan2(y, w)), 0};
    return {positive(std::asin(sinPitch)), positive(std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
            positive(std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}

Quat Slerp(const Quat& a, const Quat& b, float t) {
    t = Clamp01(t);
    float dot = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    const float sign = dot < 0 ? -1.0f : 1.0f;
    dot *= sign;
    float ka = 1 - t, kb = t;
    if (dot < 0.9995f) {
        const float angle = std::acos(dot), sine = std::sin(angle);
        ka = std::sin(ka * angle) / sine;
        kb = std::sin(kb * angle) / sine;
    }
    kb *= sign;
    return Quat{a.x * ka + b.x * kb, a.y * ka + b.y * kb, a.z * ka + b.z * kb, a.w * ka + b.w * kb}.Normalized();
}

float Angle(const Quat& a, const Quat& b) {
    const float dot = std::abs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w);
    return dot > 0.999999f ? 0 : 2 * std::acos(std::min(dot, 1.0f)) * RadToDeg;
}

Color Color::Linear() const { return {std::pow(r, 2.2f), std::pow(g, 2.2f), std::pow(b, 2.2f), a}; }

Mat4 Mat4::FromPose(const Pose& pose, Vec3 scale) {
    const Vec3 x = pose.rotation * Vec3::Right() * scale.x, y = pose.rotation * Vec3::Up() * scale.y, z = pose.rotation * Vec3::Forward() * scale.z,
               p = pose.position;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, p.x, p.y, p.z, 1}};
}

Mat4 Mat4::operator*(const Mat4& o) const {
    Mat4 result;
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row) {
            float sum = 0;
            for (int k = 0; k < 4; ++k) sum += m[k * 4 + row] * o.m[column * 4 + k];
            result.m[column * 4 + row] = sum;
        }
    return result;
}

Vec3 Mat4::TransformPoint(Vec3 p) const { return TransformDirection(p) + Vec3{m[12], m[13], m[14]}; }

Vec3 Mat4::TransformDirection(Vec3 v) const {
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z, m[2] * v.x + m[6] * v.y + m[10] * v.z};
}

Mat4 Mat4::Inverse() const {
    // Gauss-Jordan over the columns; a singular matrix gives the identity.
    float a[4][8] = {};
    for (int r = 0; r < 4; ++r) {
        for (int c = 0; c < 4; ++c) a[r][c] = m[c * 4 + r];
        a[r][4 + r] = 1;
    }
    for (int c = 0; c < 4; ++c) {
        int pivot = c;
        for (int r = c + 1; r < 4; ++r)
            if (std::abs(a[r][c]) > std::abs(a[pivot][c])) pivot = r;
        if (std::abs(a[pivot][c]) < 1e-20f) return {};
        if (pivot != c) std::swap(a[pivot], a[c]);
        const float divisor = a[c][c];
        for (float& v : a[c]) v /= divisor;
        for (int r = 0; r < 4; ++r) {
            if (r == c) continue;
            const float factor = a[r][c];
            for (int k = 0; k < 8; ++k) a[r][k] -= factor * a[c][k];
        }
    }
    Mat4 result;
    for (int r = 0; r < 4; ++r)
        for (int c = 0; c < 4; ++c) result.m[c * 4 + r] = a[r][4 + c];
    return result;
}

int ToInt(double value) {
    if (std::isnan(value)) return 0;
    if (value >= std::numeric_limits<int>::max()) return std::numeric_limits<int>::max();
    if (value <= std::numeric_limits<int>::min()) return std::numeric_limits<int>::min();
    return int(value);
}
