#include "game/shelf/extensions/NumberExtensions.h"

#include "engine/base/Maths.h"
#include "engine/base/Strings.h"

#include <algorithm>
#include <locale.h>
#include <wctype.h>

namespace TolvanEngine::Extensions {

// ---- numbers

float Wrapped(float value, float min, float max) {
    if (value > max) return value - max + min;
    if (value < min) return max - (min - value);
    return value;
}

float MapRange(float value, float min1, float max1, float min2, float max2) {
    return (value - min1) / (max1 - min1) * (max2 - min2) + min2;
}

int MapRange(int value, int min1, int max1, int min2, int max2) {
    const auto part = float(int64_t(value) - min1) / (float(max1) - float(min1));
    return engine::RoundHalfEven(part * float(int64_t(max2) - min2) + float(min2));
}

float Remap(float value, float from1, float to1, float from2, float to2) {
    const float mapped = MapRange(value, from1, to1, from2, to2);
    return mapped < from2 ? from2 : mapped > to2 ? to2 : mapped;
}

// ---- texts

static bool IsWordPart(std::string_view text, bool pointsToo, size_t least, size_t most) {
    static locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr); // letters of any script
    size_t count = 0;
    for (size_t at = 0; at < text.size(); ++count) {
        const char32_t c = engine::NextCharacter(text, at);
        if (c != '_' && c != '-' && !(c == '.' && pointsToo) && !(letters && iswalnum_l(wint_t(c), letters)))
            return false;
    }
    return count >= least && count <= most;
}

bool IsValidEmailAddress(std::string_view text) {
    const size_t at = text.find('@');
    if (at == text.npos || !IsWordPart(text.substr(0, at), true, 1, text.size())) return false;
    const auto labels = engine::Split(text.substr(at + 1), ".");
    return labels.size() > 1 && IsWordPart(labels.back(), false, 2, 4) &&
           std::ranges::all_of(labels, [&](auto& label) { return IsWordPart(label, false, 1, text.size()); });
}

// Exactly `count` groups of one to `longest` characters, all of them from `digits`.
static bool AreGroups(const std::vector<std::string>& groups, size_t count, size_t longest, std::string_view digits) {
    return groups.size() == count && std::ranges::all_of(groups, [&](const std::string& group) {
               return !group.empty() && group.size() <= longest && group.find_first_not_of(digits) == group.npos;
           });
}

bool IsValidIPv4Address(std::string_view text) {
    const auto groups = engine::Split(text, ".");
    return AreGroups(groups, 4, 3, "0123456789") &&
           std::ranges::all_of(groups, [](auto& group) { return engine::ToInt(group) <= 255; });
}

bool IsValidIPv6Address(std::string_view text) { return AreGroups(engine::Split(text, ":"), 8, 4, "0123456789ABCDEF"); }

int WordCount(std::string_view text) {
    int words = 0;
    bool inWord = false;
    for (size_t at = 0; at < text.size();) {
        const char32_t c = engine::NextCharacter(text, at);
        const bool space = c == ' ' || (c >= 9 && c <= 13) || c == 0x85 || c == 0xA0 || c == 0x1680 ||
                           (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 || c == 0x202F || c == 0x205F ||
                           c == 0x3000;
        words += !space && !inWord;
        inWord = !space;
    }
    return words;
}

// ---- matrices

static void SetColumn(Matrix4& matrix, int column, Vector3 v) {
    matrix(0, column) = v.x;
    matrix(1, column) = v.y;
    matrix(2, column) = v.z;
}

void SetPosition(Matrix4& matrix, Vector3 position) { SetColumn(matrix, 3, position); }
void SetRotation(Matrix4& matrix, Quaternion rotation) {
    SetColumn(matrix, 0, GetRight(rotation));
    SetColumn(matrix, 1, GetUp(rotation));
    SetColumn(matrix, 2, GetForward(rotation));
}
void SetScale(Matrix4& matrix, Vector3 scale) {
    matrix = Matrix4::Place(GetPosition(matrix), GetRotation(matrix), scale);
}

Vector3 GetPosition(const Matrix4& matrix) { return matrix.Column(3).XYZ(); }
Quaternion GetRotation(const Matrix4& matrix) {
    return Quaternion::Look(matrix.Column(2).Normalized().XYZ(), matrix.Column(1).Normalized().XYZ());
}
Vector3 GetScale(const Matrix4& matrix) {
    return {matrix.Column(0).Length(), matrix.Column(1).Length(), matrix.Column(2).Length()};
}
Vector3 GetRight(const Matrix4& matrix) { return matrix.Column(0).XYZ().Normalized(); }
Vector3 GetUp(const Matrix4& matrix) { return matrix.Column(1).XYZ().Normalized(); }
Vector3 GetForward(const Matrix4& matrix) { return matrix.Column(2).XYZ().Normalized(); }

Matrix4 GetMirror(Matrix4 matrix, Vector3 axis) {
    auto negate = [&](std::initializer_list<std::pair<int, int>> places) {
        for (auto [row, column] : places) matrix(row, column) = -matrix(row, column);
    };
    if (axis == Vector3::Right) negate({{0, 3}, {0, 1}, {0, 2}, {1, 0}, {2, 0}});
    if (axis == Vector3::Up) engine::LogInfo("Mirroring against Y-axis not yet implemented");
    if (axis == Vector3::Forward) negate({{2, 3}, {0, 2}, {1, 2}, {2, 0}, {2, 1}});
    return matrix;
}

// ---- rotations

Quaternion GetMirror(Quaternion q, Vector3 axis) {
    Quaternion mirrored = q;
    if (axis == Vector3::Right) {
        mirrored.x = -q.x;
        mirrored.w = -q.w;
    }
    if (axis == Vector3::Up) {
        mirrored.y = -q.y;
        mirrored.w = -q.w;
    }
    if (axis == Vector3::Forward) {
        mirrored.z = -q.z;
        mirrored.w = -q.w;
    }
    return Slerp(q, mirrored, 1);
}

float GetMagnitude(Quaternion q) { return Vector4(q.x, q.y, q.z, q.w).Length(); }
Quaternion GetNormalised(Quaternion q) {
    const float m = GetMagnitude(q);
    return {q.x / m, q.y / m, q.z / m, q.w / m};
}

Vector3 GetLog(Quaternion q) {
    q = GetNormalised(q);
    const float m = GetMagnitude(q), a = std::atan2(m, q.w);
    return {std::abs(q.x * a / m), std::abs(q.y * a / m), std::abs(q.z * a / m)};
}

Quaternion GetExp(Vector3 v) {
    const double angle = v.Length();
    if (angle == 0) return {};
    const auto part = float(std::sin(angle)) / float(angle);
    return {v.x * part, v.y * part, v.z * part, float(std::cos(angle))};
}

} // namespace TolvanEngine::Extensions
