// Assorted helpers: random numbers and Gaussian curves, scaling and waves, phases of a circle, rotations, the ground
// under a point, numbers in texts, screenshots.
#pragma once
#include "engine/base/DateTime.h"
#include "engine/base/Matrix4.h"
#include "game/Common.h"

namespace engine {
class BoxCollider;
class Random;
} // namespace engine

namespace TolvanEngine::Utils {

using engine::Matrix4;
using engine::Quaternion;

struct Utility {
    // ---- random numbers, for effects only
    static engine::Random& GetRNG();
    static float GaussianValue(float mean, float sigma);
    static Vector3 GaussianVector3(float mean, float sigma);
    static float Gaussian(float mean, float std, float x);         // how likely x is
    static float FilterGaussian(const std::vector<float>& values); // their mean, weighted towards the middle ones

    // ---- numbers
    static float Exponential01(float value); // from 0 to 1, slow at first
    template <std::floating_point T> static T Normalise(T value, T valueMin, T valueMax, T resultMin, T resultMax) {
        const T range = valueMax - valueMin;
        return range == 0 ? value : (value - valueMin) / range * (resultMax - resultMin) + resultMin;
    }
    static void Normalise(std::vector<float>& values); // absolute values that add up to 1
    static void SoftMax(std::vector<float>& values);
    static float Sigmoid(float x);
    static float TanH(float x);
    // m * t plus a wave (amplitude a, frequency f, start s, offset o), then its derivatives without factors of 2 pi.
    static float LinSin(float a, float f, float s, float o, float m, float t);
    static float LinSin1(float a, float f, float s, float o, float m, float t);
    static float LinSin2(float a, float f, float s, float o, float m, float t);
    static float LinSin3(float a, float f, float s, float o, float m, float t);

    // From `from` at 0 to `to` at 1, clamped. Matrices lose their scale; lists must have the same length.
    static float Interpolate(float from, float to, float amount);
    static double Interpolate(double from, double to, float amount);
    static Vector2 Interpolate(Vector2 from, Vector2 to, float amount);
    static Vector3 Interpolate(Vector3 from, Vector3 to, float amount);
    static Quaternion Interpolate(Quaternion from, Quaternion to, float amount);
    static Matrix4 Interpolate(const Matrix4& from, const Matrix4& to, float amount);
    static std::vector<float> Interpolate(const std::vector<float>& from, const std::vector<float>& to, float amount);

    // ---- phases: fractions of a circle, from 0 to less than 1
    static float PhaseUpdate(float from, float to); // the distance going forward
    static Vector2 PhaseVector(float phase);
    static float PhaseAverage(const std::vector<float>& values);

    // ---- rotations, in degrees
    static Quaternion QuaternionEuler(float roll, float pitch, float yaw);
    static Quaternion MultiplyQuaternions(Quaternion q1, Quaternion q2) { return q1 * q2; }
    static float GetSignedAngle(Vector3 A, Vector3 B, Vector3 axis);
    static Vector3 RotateAround(Vector3 vector, Vector3 pivot, Vector3 axis, float angle);
    static Quaternion QuaternionAverage(const std::vector<Quaternion>& rotations);

    // ---- solid ground: the boxes (engine/input/BoxCollider.h) on the layers of a mask
    static Vector3 ProjectCollision(Vector3 start, Vector3 end, int mask); // as far as the path is clear
    static float GetHeight(Vector3 origin, int mask);                      // of the highest ground, or else origin.y
    static Vector3 ProjectGround(Vector3 position, int mask);
    static float GetSlope(Vector3 origin, int mask); // 0 flat, 1 a wall
    static Vector3 GetNormal(Vector3 origin, int mask);
    // The normal of the surface near the point, seen from the position; zero if there is none within twice the radius.
    static Vector3 GetNormal(Vector3 position, Vector3 point, const engine::BoxCollider& collider, float radius,
                             int mask);

    // ---- numbers in texts; 0 if there is none
    static std::string FilterValueField(std::string text); // "< .5 >" as "<0.5>"
    static int ParseInt(std::string_view text);
    static float ParseFloat(std::string_view text);
    static int ReadInt(const std::string& text) { return ParseInt(FilterValueField(text)); }
    static float ReadFloat(const std::string& text) { return ParseFloat(FilterValueField(text)); }
    static std::vector<float> ReadArray(const std::string& text); // separated by spaces

    // ---- for tools
    static void Screenshot(const std::string& name, float x, float y, float width, float height); // saved as name.png
    static void Destroy(SceneObject* object) { engine::Destroy(object); }
    static void Destroy(Component* component) { engine::Destroy(component); }
    static void SetFPS(int fps);
    static engine::DateTime GetTimestamp() { return engine::DateTime::Now(); }
    static double GetElapsedTime(engine::DateTime since) { return std::abs(GetTimestamp().SecondsSince(since)); }
    // Returns pixels; takes fractions of the screen.
    static engine::Rect GetGUIRect(float x, float y, float width, float height);
};

} // namespace TolvanEngine::Utils
