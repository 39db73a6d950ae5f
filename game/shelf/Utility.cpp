#include "game/shelf/Utility.h"

#include "game/shelf/extensions/NumberExtensions.h"
#include "game/shelf/extensions/VectorExtensions.h"

#include "engine/base/Maths.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/input/BoxCollider.h"
#include "engine/io/Files.h"
#include "engine/object/Game.h"
#include "engine/picture/Display.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Texture.h"

#include <algorithm>
#include <numbers>
#include <numeric>

namespace TolvanEngine::Utils {

using engine::Clamp01;

static constexpr float circle = 2 * std::numbers::pi_v<float>;

// ---- random numbers

engine::Random& Utility::GetRNG() { return engine::effectRandom; }

float Utility::GaussianValue(float mean, float sigma) {
    if (mean == 0 && sigma == 0) return 0;
    auto draw = [] { return 1 - double(GetRNG().Bits()) / 4294967296.0; }; // above 0, or the logarithm is infinite
    const double far = std::sqrt(-2 * std::log(draw())), way = std::cos(2 * std::numbers::pi * draw());
    return float(far * way * double(sigma) + double(mean));
}
Vector3 Utility::GaussianVector3(float mean, float sigma) {
    const float x = GaussianValue(mean, sigma), y = GaussianValue(mean, sigma);
    return {x, y, GaussianValue(mean, sigma)};
}
float Utility::Gaussian(float mean, float std, float x) {
    return std::exp(-0.5f * (x - mean) * (x - mean) / (std * std)) / (std * 2.5066283f);
}

float Utility::FilterGaussian(const std::vector<float>& values) {
    if (values.size() == 1) return values[0];
    const float center = (float(values.size()) - 1) / 2, width = center / 2;
    float sum = 0, weights = 0;
    for (size_t i = 0; i < values.size(); ++i) {
        const float away = float(i) - center, weight = std::exp(-away * away / (width * width));
        sum += weight * values[i];
        weights += weight;
    }
    return weights > 0 ? sum / weights : 0;
}

// ---- numbers

float Utility::Exponential01(float value) { return std::exp2(Clamp01(value)) - 1; }

static void DivideBySum(std::vector<float>& values) {
    const float sum = std::accumulate(values.begin(), values.end(), 0.0f);
    if (sum != 0)
        for (float& value : values) value /= sum;
}
void Utility::Normalise(std::vector<float>& values) {
    if (std::ranges::all_of(values, [](float value) { return value == 0; })) return;
    for (float& value : values) value = std::abs(value);
    DivideBySum(values);
}
void Utility::SoftMax(std::vector<float>& values) {
    for (float& value : values) value = std::exp(value);
    DivideBySum(values);
}
float Utility::Sigmoid(float x) { return 1 / (1 + std::exp(-x)); }
float Utility::TanH(float x) { return std::tanh(x); }

float Utility::LinSin(float a, float f, float s, float o, float m, float t) {
    return m * t + a * std::sin(circle * f * (t - s)) + o;
}
float Utility::LinSin1(float a, float f, float s, float, float m, float t) {
    return a * f * std::cos(circle * f * (t - s)) + m;
}
float Utility::LinSin2(float a, float f, float s, float, float, float t) {
    return -a * f * f * std::sin(circle * f * (t - s));
}
float Utility::LinSin3(float a, float f, float s, float, float, float t) {
    return -a * f * f * f * std::cos(circle * f * (t - s));
}

template <class T> static T Between(T from, T to, float amount) {
    amount = Clamp01(amount);
    return from * (1 - amount) + to * amount;
}
float Utility::Interpolate(float from, float to, float amount) { return Between(from, to, amount); }
double Utility::Interpolate(double from, double to, float amount) {
    const auto part = double(Clamp01(amount));
    return from * (1 - part) + to * part;
}
Vector2 Utility::Interpolate(Vector2 from, Vector2 to, float amount) { return Between(from, to, amount); }
Vector3 Utility::Interpolate(Vector3 from, Vector3 to, float amount) { return Between(from, to, amount); }
Quaternion Utility::Interpolate(Quaternion from, Quaternion to, float amount) { return Slerp(from, to, amount); }
Matrix4 Utility::Interpolate(const Matrix4& from, const Matrix4& to, float amount) {
    return Matrix4::Place(Interpolate(Extensions::GetPosition(from), Extensions::GetPosition(to), amount),
                          Interpolate(Extensions::GetRotation(from), Extensions::GetRotation(to), amount), {1, 1, 1});
}
std::vector<float> Utility::Interpolate(const std::vector<float>& from, const std::vector<float>& to, float amount) {
    if (from.size() != to.size()) {
        engine::LogInfo("Interpolation not possible.");
        return from;
    }
    std::vector<float> between(from.size());
    for (size_t i = 0; i < from.size(); ++i) between[i] = Interpolate(from[i], to[i], amount);
    return between;
}

// ---- phases

static float Wrapped(float phase) { return phase - std::floor(phase); }

float Utility::PhaseUpdate(float from, float to) { return Wrapped(to - from + 1); }
Vector2 Utility::PhaseVector(float phase) { return {std::sin(circle * phase), std::cos(circle * phase)}; }
float Utility::PhaseAverage(const std::vector<float>& values) {
    std::vector<float> x, y;
    for (float phase : values) {
        x.push_back(PhaseVector(phase).x);
        y.push_back(PhaseVector(phase).y);
    }
    return Wrapped(Extensions::SignedAngle({0, 1}, {FilterGaussian(x), FilterGaussian(y)}) / -circle);
}

// ---- rotations

Quaternion Utility::QuaternionEuler(float roll, float pitch, float yaw) {
    return Quaternion::AxisAngle(Vector3::Forward, roll) * Quaternion::AxisAngle(Vector3::Right, pitch) *
           Quaternion::AxisAngle(Vector3::Up, yaw);
}
float Utility::GetSignedAngle(Vector3 A, Vector3 B, Vector3 axis) {
    return std::atan2(Dot(axis, Cross(A, B)), Dot(A, B)) * engine::RadiansToDegrees;
}
Vector3 Utility::RotateAround(Vector3 vector, Vector3 pivot, Vector3 axis, float angle) {
    return pivot + Quaternion::AxisAngle(axis, angle) * (vector - pivot);
}
Quaternion Utility::QuaternionAverage(const std::vector<Quaternion>& rotations) {
    Vector3 forward, up;
    for (auto& rotation : rotations) {
        forward += rotation * Vector3::Forward;
        up += rotation * Vector3::Up;
    }
    return Quaternion::Look(forward, up);
}

// ---- solid ground

Vector3 Utility::ProjectCollision(Vector3 start, Vector3 end, int mask) {
    const auto hits = engine::CastRay(start, end - start, mask, (end - start).Length());
    return hits.empty() ? end : hits.front().point;
}

float Utility::GetHeight(Vector3 origin, int mask) {
    constexpr float sky = 1000;
    const auto hits = engine::CastRay({origin.x, sky, origin.z}, Vector3::Down, mask);
    return hits.empty() ? origin.y : hits.front().point.y;
}

Vector3 Utility::ProjectGround(Vector3 position, int mask) {
    return {position.x, GetHeight(position, mask), position.z};
}

float Utility::GetSlope(Vector3 origin, int mask) { return engine::Angle(GetNormal(origin, mask), Vector3::Up) / 90; }

Vector3 Utility::GetNormal(Vector3 origin, int mask) {
    float highest = std::numeric_limits<float>::lowest();
    Vector3 normal = Vector3::Up;
    for (const Vector3 way : {Vector3::Down, Vector3::Up})
        for (const auto& hit : engine::CastRay(origin - way, way, mask))
            if (!hit.collider->isTrigger && hit.point.y > highest) {
                highest = hit.point.y;
                normal = hit.normal;
            }
    return normal;
}

Vector3 Utility::GetNormal(Vector3 position, Vector3 point, const engine::BoxCollider& collider, float radius,
                           int mask) {
    std::optional<engine::Hit3D> nearest;
    auto castFrom = [&](Vector3 start) {
        const auto hits = engine::CastRay(start, point - start, mask, 2 * radius);
        if (hits.empty()) return;
        if (!nearest || (hits[0].point - point).Length() < (nearest->point - point).Length()) nearest = hits[0];
    };
    if (position == point) { // that gives no direction, so all six are tried
        for (const Vector3 axis : {Vector3::Right, Vector3::Up, Vector3::Forward})
            for (const float away : {radius, -radius})
                castFrom(point + collider.GetTransform().Rotation() * axis * away);
    } else
        castFrom(position);

    if (nearest) return nearest->normal;
    engine::LogInfo("Could not compute normal for collider {0}.", collider.Name());
    return {};
}

// ---- texts

std::string Utility::FilterValueField(std::string text) {
    constexpr std::pair<const char*, const char*> changes[] = {{"  ", " "},   {"< ", "<"},  {" >", ">"},
                                                               {" .", " 0."}, {". ", ".0"}, {"<.", "<0."}};
    for (auto [from, to] : changes)
        while (text.find(from) != text.npos) text = engine::Replace(text, from, to);
    return text;
}
int Utility::ParseInt(std::string_view text) { return engine::ToInt(text); }
float Utility::ParseFloat(std::string_view text) { return engine::ToFloat(text); }
std::vector<float> Utility::ReadArray(const std::string& text) {
    const std::string filtered = FilterValueField(text);
    std::string_view list = filtered;
    if (list.starts_with(' ')) list.remove_prefix(1);
    if (list.ends_with(' ')) list.remove_suffix(1);
    std::vector<float> values;
    for (auto& part : engine::Split(list, " ")) values.push_back(ParseFloat(part));
    return values;
}

// ---- for tools

void Utility::Screenshot(const std::string& name, float x, float y, float width, float height) {
    const auto screen = engine::Graphics::Read();
    const int columns = int(engine::Display::Size().x), rows = columns ? int(screen.size()) / columns : 0;
    const int left = std::clamp(int(x), 0, columns), right = std::clamp(int(x + width), left, columns);
    const int bottom = std::clamp(int(y), 0, rows), top = std::clamp(int(y + height), bottom, rows);
    std::vector<engine::Color32> pixels;
    for (int row = bottom; row < top; ++row)
        pixels.insert(pixels.end(), screen.begin() + row * columns + left, screen.begin() + row * columns + right);
    if (pixels.empty()) return; // there is no picture, or the part is outside it
    const auto picture = engine::MakeAsset<engine::Texture>(name, right - left, top - bottom, std::move(pixels));
    if (!engine::WriteFile(name + ".png", picture->EncodePng())) engine::LogError("Cannot write {0}.png", name);
}

void Utility::SetFPS(int fps) { engine::Game::SetTargetFrameRate(fps); }

engine::Rect Utility::GetGUIRect(float x, float y, float width, float height) {
    const Vector2 screen = engine::Display::Size();
    return {x * screen.x, y * screen.y, width * screen.x, height * screen.y};
}

} // namespace TolvanEngine::Utils
