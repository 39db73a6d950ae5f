#include "engine/base/Matrix4.h"

namespace engine {

Matrix4 Matrix4::Place(Vector3 position, Quaternion rotation, Vector3 scale) {
    Vector3 x = rotation * Vector3::Right * scale.x, y = rotation * Vector3::Up * scale.y;
    Vector3 z = rotation * Vector3::Forward * scale.z;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix4 Matrix4::Perspective(float l, float r, float b, float t, float n, float f) {
    return {{2 * n / (r - l), 0, 0, 0, 0, 2 * n / (t - b), 0, 0, (r + l) / (r - l), (t + b) / (t - b),
             -(f + n) / (f - n), -1, 0, 0, -2 * f * n / (f - n), 0}};
}

Matrix4 Matrix4::Orthographic(float l, float r, float b, float t, float n, float f) {
    return {{2 / (r - l), 0, 0, 0, 0, 2 / (t - b), 0, 0, 0, 0, -2 / (f - n), 0, -(r + l) / (r - l), -(t + b) / (t - b),
             -(f + n) / (f - n), 1}};
}

// Uses the twelve 2 x 2 determinants of the upper and the lower two rows.
Matrix4 Matrix4::Inverse() const {
    const Matrix4& m = *this;
    auto pair = [&](int row, int c, int d) { return m(row, c) * m(row + 1, d) - m(row + 1, c) * m(row, d); };
    float s0 = pair(0, 0, 1), s1 = pair(0, 0, 2), s2 = pair(0, 0, 3), s3 = pair(0, 1, 2), s4 = pair(0, 1, 3);
    float s5 = pair(0, 2, 3), c0 = pair(2, 0, 1), c1 = pair(2, 0, 2), c2 = pair(2, 0, 3), c3 = pair(2, 1, 2);
    float c4 = pair(2, 1, 3), c5 = pair(2, 2, 3);
    float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    Matrix4 r;
    if (determinant == 0) return {{}};
    float f = 1 / determinant;
    r(0, 0) = (m(1, 1) * c5 - m(1, 2) * c4 + m(1, 3) * c3) * f;
    r(0, 1) = (-m(0, 1) * c5 + m(0, 2) * c4 - m(0, 3) * c3) * f;
    r(0, 2) = (m(3, 1) * s5 - m(3, 2) * s4 + m(3, 3) * s3) * f;
    r(0, 3) = (-m(2, 1) * s5 + m(2, 2) * s4 - m(2, 3) * s3) * f;
    r(1, 0) = (-m(1, 0) * c5 + m(1, 2) * c2 - m(1, 3) * c1) * f;
    r(1, 1) = (m(0, 0) * c5 - m(0, 2) * c2 + m(0, 3) * c1) * f;
    r(1, 2) = (-m(3, 0) * s5 + m(3, 2) * s2 - m(3, 3) * s1) * f;
    r(1, 3) = (m(2, 0) * s5 - m(2, 2) * s2 + m(2, 3) * s1) * f;
    r(2, 0) = (m(1, 0) * c4 - m(1, 1) * c2 + m(1, 3) * c0) * f;
    r(2, 1) = (-m(0, 0) * c4 + m(0, 1) * c2 - m(0, 3) * c0) * f;
    r(2, 2) = (m(3, 0) * s4 - m(3, 1) * s2 + m(3, 3) * s0) * f;
    r(2, 3) = (-m(2, 0) * s4 + m(2, 1) * s2 - m(2, 3) * s0) * f;
    r(3, 0) = (-m(1, 0) * c3 + m(1, 1) * c1 - m(1, 2) * c0) * f;
    r(3, 1) = (m(0, 0) * c3 - m(0, 1) * c1 + m(0, 2) * c0) * f;
    r(3, 2) = (-m(3, 0) * s3 + m(3, 1) * s1 - m(3, 2) * s0) * f;
    r(3, 3) = (m(2, 0) * s3 - m(2, 1) * s1 + m(2, 2) * s0) * f;
    return r;
}

Vector3 Matrix4::Point(Vector3 point) const { return (*this * Vector4(point, 1)).XYZ(); }
Vector3 Matrix4::Direction(Vector3 direction) const { return (*this * Vector4(direction, 0)).XYZ(); }
Vector3 Matrix4::Project(Vector3 point) const {
    Vector4 v = *this * Vector4(point, 1);
    return v.XYZ() / v.w;
}

Vector4 operator*(const Matrix4& m, Vector4 v) {
    return m.Column(0) * v.x + m.Column(1) * v.y + m.Column(2) * v.z + m.Column(3) * v.w;
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    Matrix4 result;
    for (int column = 0; column < 4; ++column) {
        Vector4 v = a * b.Column(column);
        result(0, column) = v.x;
        result(1, column) = v.y;
        result(2, column) = v.z;
        result(3, column) = v.w;
    }
    return result;
}

} // namespace engine
