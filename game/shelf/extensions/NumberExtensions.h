// Helpers for numbers, matrices and rotations, and checks for addresses in texts.
#pragma once
#include "engine/base/Matrix4.h"
#include "game/Common.h"

namespace TolvanEngine::Extensions {

using engine::Matrix4;
using engine::Quaternion;

// ---- numbers
inline bool ToBool(int value) { return value > 0; }
template <std::same_as<bool> B> int ToInt(B value) { return value; } // only for bool: a text would count as true
float Wrapped(float value, float min, float max);                    // wraps around once, not more
float MapRange(float value, float min1, float max1, float min2, float max2);
int MapRange(int value, int min1, int max1, int min2, int max2);          // rounded, halves to even
float Remap(float value, float from1, float to1, float from2, float to2); // clamped between from2 and to2
inline float Difference(float /*any*/, float a, float b) { return b - a; }

// ---- texts
bool IsValidEmailAddress(std::string_view text);
bool IsValidIPv4Address(std::string_view text);
bool IsValidIPv6Address(std::string_view text); // in full, with upper-case digits
int WordCount(std::string_view text);

// ---- matrices. Points are columns: the translation is column 3, the axes are columns 0 to 2.
inline Matrix4 GetPerspectiveProjection(float left, float right, float bottom, float top, float near, float far) {
    return Matrix4::Perspective(left, right, bottom, top, near, far);
}
inline Matrix4 GetOrthographicProjection(float left, float right, float bottom, float top, float near, float far) {
    return Matrix4::Orthographic(left, right, bottom, top, near, far);
}
void SetPosition(Matrix4& matrix, Vector3 position);
void SetRotation(Matrix4& matrix, Quaternion rotation); // removes the scale
void SetScale(Matrix4& matrix, Vector3 scale);
Vector3 GetPosition(const Matrix4& matrix);
Quaternion GetRotation(const Matrix4& matrix);
Vector3 GetScale(const Matrix4& matrix);
Vector3 GetRight(const Matrix4& matrix);
Vector3 GetUp(const Matrix4& matrix);
Vector3 GetForward(const Matrix4& matrix);
inline Matrix4 GetRelativeTransformationFrom(const Matrix4& matrix, const Matrix4& from) { return from * matrix; }
inline Matrix4 GetRelativeTransformationTo(const Matrix4& matrix, const Matrix4& to) { return to.Inverse() * matrix; }
Matrix4 GetMirror(Matrix4 matrix, Vector3 axis); // right or forward; other axes change nothing

// ---- rotations
inline Vector3 GetRight(Quaternion q) { return q * Vector3::Right; }
inline Vector3 GetUp(Quaternion q) { return q * Vector3::Up; }
inline Vector3 GetForward(Quaternion q) { return q * Vector3::Forward; }
inline Quaternion GetRelativeRotationFrom(Quaternion rotation, const Matrix4& from) {
    return GetRotation(from) * rotation;
}
inline Quaternion GetRelativeRotationTo(Quaternion rotation, const Matrix4& to) {
    return GetRotation(to).Inverse() * rotation;
}
Quaternion GetMirror(Quaternion q, Vector3 axis);
float GetMagnitude(Quaternion q);
Quaternion GetNormalised(Quaternion q);
inline Quaternion GetInverse(Quaternion q) { return q.Inverse(); }
Vector3 GetLog(Quaternion q);
Quaternion GetExp(Vector3 v); // no rotation for a zero vector

} // namespace TolvanEngine::Extensions
