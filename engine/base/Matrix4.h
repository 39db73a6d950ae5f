// A 4 x 4 matrix m(row, column) for column vectors: the translation is column 3, the axes are columns 0 to 2. Stored
// column by column, as the graphics library expects.
#pragma once
#include "engine/base/Quaternion.h"

namespace engine {

struct Matrix4 {
    float values[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix4 Place(Vector3 position, Quaternion rotation, Vector3 scale); // scales, then turns, then moves
    // Projections of a camera that looks along -z, to the range -1 to 1. `near` and `far` are distances.
    static Matrix4 Perspective(float left, float right, float bottom, float top, float near, float far);
    static Matrix4 Orthographic(float left, float right, float bottom, float top, float near, float far);

    float& operator()(int row, int column) { return values[column * 4 + row]; }
    float operator()(int row, int column) const { return values[column * 4 + row]; }
    Vector4 Column(int column) const {
        const float* v = values + column * 4;
        return {v[0], v[1], v[2], v[3]};
    }

    Matrix4 Inverse() const;                    // all zeros when there is none
    Vector3 Point(Vector3 point) const;         // with the translation; the last row is ignored
    Vector3 Direction(Vector3 direction) const; // without the translation
    Vector3 Project(Vector3 point) const;       // with the translation, divided by w

    friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
    friend Vector4 operator*(const Matrix4& m, Vector4 v);
};

} // namespace engine
