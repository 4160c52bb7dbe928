#pragma once
#include <array>
#include <bit>
#include <boost/describe/class.hpp>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <optional>
#include <type_traits>

// Plain values of space, colour and screen. Left-handed: x right, y up, z forward; a positive turn
// about y is clockwise from above and takes +z to +x. Angles are in degrees.
namespace engine {

struct Vec2 {
  float x = 0, y = 0;
};
BOOST_DESCRIBE_STRUCT(Vec2, (), (x, y))

struct Vec3 {
  float x = 0, y = 0, z = 0;

  static const Vec3 one, right, up, forward;
};
BOOST_DESCRIBE_STRUCT(Vec3, (), (x, y, z))
inline constexpr Vec3 Vec3::one{1, 1, 1};
inline constexpr Vec3 Vec3::right{1, 0, 0};
inline constexpr Vec3 Vec3::up{0, 1, 0};
inline constexpr Vec3 Vec3::forward{0, 0, 1};

struct Vec4 {
  float x = 0, y = 0, z = 0, w = 0;
};
BOOST_DESCRIBE_STRUCT(Vec4, (), (x, y, z, w))

struct Vec2i {
  int x = 0, y = 0;

  bool operator==(const Vec2i&) const = default;
};
BOOST_DESCRIBE_STRUCT(Vec2i, (), (x, y))

// A rectangle with its lower left corner and its size. Its lower edges belong to it, the upper ones
// don't; rectangles that only touch don't overlap.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  float right() const { return x + width; }
  float top() const { return y + height; }
  Vec2 center() const { return {x + width / 2, y + height / 2}; }
  Vec2 size() const { return {width, height}; }
  bool contains(const Vec2& point) const;
  bool overlaps(const Rect& other) const;
  bool operator==(const Rect&) const = default;
};
BOOST_DESCRIBE_STRUCT(Rect, (), (x, y, width, height))

struct RectInt {
  int x = 0, y = 0, width = 0, height = 0;

  int right() const { return x + width; }
  int top() const { return y + height; }
  bool contains(const Vec2i& point) const;
  bool overlaps(const RectInt& other) const;
  bool operator==(const RectInt&) const = default;
};
BOOST_DESCRIBE_STRUCT(RectInt, (), (x, y, width, height))

// A turn in space, as a quaternion. All zeros, as in a fresh record, turn nothing.
struct Quat {
  float x = 0, y = 0, z = 0, w = 0;

  static const Quat identity;
};
BOOST_DESCRIBE_STRUCT(Quat, (), (x, y, z, w))
inline constexpr Quat Quat::identity{0, 0, 0, 1};

struct Color {
  float r = 0, g = 0, b = 0, a = 0;

  // Whoever names red, green or blue, but no alpha, means a colour that can be seen. All that reads
  // colours from files or rules calls this then.
  void makeOpaque() { a = 1; }

  static const Color white, black, clear;
};
BOOST_DESCRIBE_STRUCT(Color, (), (r, g, b, a))
inline constexpr Color Color::white{1, 1, 1, 1};
inline constexpr Color Color::black{0, 0, 0, 1};
inline constexpr Color Color::clear{0, 0, 0, 0};

struct Color32 {
  uint8_t r = 0, g = 0, b = 0, a = 0;

  void makeOpaque() { a = 255; }
  bool operator==(const Color32&) const = default;
};
BOOST_DESCRIBE_STRUCT(Color32, (), (r, g, b, a))

// A matrix of four columns, stored one after the other: the translation stands in
// elements 12 to 14.
struct Mat4 {
  std::array<float, 16> m{};

  float at(int row, int column) const { return m[column * 4 + row]; }
  float& at(int row, int column) { return m[column * 4 + row]; }
  bool operator==(const Mat4&) const = default;

  static const Mat4 identity;
};
BOOST_DESCRIBE_STRUCT(Mat4, (), (m))
inline constexpr Mat4 Mat4::identity{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};

struct Ray {
  Vec3 origin, direction;

  Vec3 at(float distance) const;
};
BOOST_DESCRIBE_STRUCT(Ray, (), (origin, direction))

// A plane in space: the points p with dot(normal, p) + distance = 0. The normal has length 1.
struct Plane {
  Vec3 normal;
  float distance = 0;

  static Plane through(const Vec3& point, const Vec3& normal);
  // How far a point is from the plane; positive on the side that the normal points to.
  float distanceTo(const Vec3& point) const;
};
BOOST_DESCRIBE_STRUCT(Plane, (), (normal, distance))

// A box whose edges run along the axes. `extents` are half its size.
struct Box {
  Vec3 center, extents;

  static Box between(const Vec3& min, const Vec3& max);
  Vec3 min() const;
  Vec3 max() const;
  void grow(const Vec3& point);
  void grow(const Box& other);
};
BOOST_DESCRIBE_STRUCT(Box, (), (center, extents))

struct Sphere {
  Vec3 center;
  float radius = 0;
};
BOOST_DESCRIBE_STRUCT(Sphere, (), (center, radius))

// Plain numbers

inline constexpr float degreesToRadians = 0.017453292519943295f;
inline constexpr float radiansToDegrees = 57.29577951308232f;

namespace detail {
template <class Int>
constexpr Int cut(double x) {
  // The largest 64-bit int has no exact double, so this compares with the number after it.
  constexpr double end = -static_cast<double>(std::numeric_limits<Int>::min());
  if (-end < x && x < end) return static_cast<Int>(x);
  if (x != x) return 0;
  return x > 0 ? std::numeric_limits<Int>::max() : std::numeric_limits<Int>::min();
}
}  // namespace detail

// The only ways from a computed float to an int: they cut toward zero; not-a-number gives 0, and
// what is out of range the nearest end.
constexpr int toInt(double x) { return detail::cut<int>(x); }
constexpr int64_t toLong(double x) { return detail::cut<int64_t>(x); }
// Rounds to the nearest whole number, halves to the even neighbour.
float roundEven(float x);
double roundEven(double x);

// Divides a by b, or answers the third value when b is 0.
template <class A, class B>
constexpr auto divide(A a, B b, std::common_type_t<A, B> otherwise = 0) {
  using Result = std::common_type_t<A, B>;
  if (b == 0) return otherwise;
  if constexpr (std::is_integral_v<Result> && std::is_signed_v<Result>) {
    // The lowest int has no positive twin: divided by -1 it stays itself.
    if (b == -1) return static_cast<Result>(0 - static_cast<std::make_unsigned_t<Result>>(a));
  }
  return static_cast<Result>(static_cast<Result>(a) / static_cast<Result>(b));
}

// Keeps a number within 0 and 1; not-a-number gives 0.
constexpr float clamp01(float x) { return x > 0 ? (x < 1 ? x : 1) : 0; }

// Vectors and colours

constexpr Vec2 operator+(const Vec2& a, const Vec2& b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2 operator-(const Vec2& a, const Vec2& b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec2 operator-(const Vec2& v) { return {-v.x, -v.y}; }
constexpr Vec2 operator*(const Vec2& v, float f) { return {v.x * f, v.y * f}; }
constexpr Vec2 operator/(const Vec2& v, float f) { return {v.x / f, v.y / f}; }

constexpr Vec3 operator+(const Vec3& a, const Vec3& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vec3 operator-(const Vec3& a, const Vec3& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vec3 operator-(const Vec3& v) { return {-v.x, -v.y, -v.z}; }
constexpr Vec3 operator*(const Vec3& v, float f) { return {v.x * f, v.y * f, v.z * f}; }
constexpr Vec3 operator/(const Vec3& v, float f) { return {v.x / f, v.y / f, v.z / f}; }

constexpr Vec4 operator+(const Vec4& a, const Vec4& b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}
constexpr Vec4 operator-(const Vec4& a, const Vec4& b) {
  return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
}
constexpr Vec4 operator-(const Vec4& v) { return {-v.x, -v.y, -v.z, -v.w}; }
constexpr Vec4 operator*(const Vec4& v, float f) { return {v.x * f, v.y * f, v.z * f, v.w * f}; }
constexpr Vec4 operator/(const Vec4& v, float f) { return {v.x / f, v.y / f, v.z / f, v.w / f}; }

constexpr Vec2i operator+(const Vec2i& a, const Vec2i& b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2i operator-(const Vec2i& a, const Vec2i& b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec2i operator-(const Vec2i& v) { return {-v.x, -v.y}; }
constexpr Vec2i operator*(const Vec2i& v, int f) { return {v.x * f, v.y * f}; }

constexpr Color operator+(const Color& a, const Color& b) {
  return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
}
constexpr Color operator-(const Color& a, const Color& b) {
  return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
}
constexpr Color operator*(const Color& c, float f) { return {c.r * f, c.g * f, c.b * f, c.a * f}; }
constexpr Color operator*(const Color& a, const Color& b) {
  return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

template <class T>
concept Linear = std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3> || std::is_same_v<T, Vec4> ||
                 std::is_same_v<T, Color>;

template <Linear T>
constexpr T operator*(float f, const T& v) {
  return v * f;
}
template <Linear T>
constexpr T& operator+=(T& a, const T& b) {
  return a = a + b;
}
template <Linear T>
constexpr T& operator-=(T& a, const T& b) {
  return a = a - b;
}
template <Linear T>
constexpr T& operator*=(T& v, float f) {
  return v = v * f;
}

constexpr float dot(const Vec2& a, const Vec2& b) { return a.x * b.x + a.y * b.y; }
constexpr float dot(const Vec3& a, const Vec3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr float dot(const Vec4& a, const Vec4& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
constexpr float dot(const Color& a, const Color& b) {
  return a.r * b.r + a.g * b.g + a.b * b.b + a.a * b.a;
}
Vec3 cross(const Vec3& a, const Vec3& b);

// Vectors are equal when they are close: the squared distance is below 1e-10. Maps use ExactHash
// and ExactEqual.
template <Linear T>
constexpr bool operator==(const T& a, const T& b) {
  return dot(a - b, a - b) < 1e-10f;
}

// Multiplies two vectors component by component.
constexpr Vec2 scaled(const Vec2& a, const Vec2& b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vec3 scaled(const Vec3& a, const Vec3& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
Vec3 lowest(const Vec3& a, const Vec3& b);
Vec3 highest(const Vec3& a, const Vec3& b);

float length(const Vec2& v);
float length(const Vec3& v);
float distance(const Vec2& a, const Vec2& b);
float distance(const Vec3& a, const Vec3& b);
// The vector with length 1. Vectors shorter than 0.00001 give zero.
Vec2 normalized(const Vec2& v);
Vec3 normalized(const Vec3& v);
Vec2 clampLength(const Vec2& v, float longest);
Vec3 clampLength(const Vec3& v, float longest);
// The angle between two directions, 0 to 180 degrees; 0 when one of them is zero.
float angle(const Vec2& from, const Vec2& to);
float angle(const Vec3& from, const Vec3& to);
// The angle between two directions in degrees, negative when the way from one to the other is
// counter-clockwise from above.
float signedYaw(const Vec3& from, const Vec3& to);

// Values between two others. `lerp` keeps its factor within 0..1, `lerpUnclamped` does not.
constexpr float lerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr float lerp(float a, float b, float t) { return lerpUnclamped(a, b, clamp01(t)); }
template <Linear T>
constexpr T lerpUnclamped(const T& a, const T& b, float t) {
  return a + (b - a) * t;
}
template <Linear T>
constexpr T lerp(const T& a, const T& b, float t) {
  return lerpUnclamped(a, b, clamp01(t));
}
// Where a value lies between a and b, within 0..1; 0 when both are equal.
float inverseLerp(float a, float b, float value);
// A vector between two others. Angle and length change evenly with the factor.
Vec3 slerp(const Vec3& a, const Vec3& b, float t);

// Moves a value one step of `dt` seconds toward the target, arriving in about `time`
// seconds without overshooting. The caller keeps the velocity from step to step. A step of
// 0 changes nothing.
float smoothDamp(float current, float target, float& velocity, float time, float dt);
Vec2 smoothDamp(const Vec2& current, const Vec2& target, Vec2& velocity, float time, float dt);
Vec3 smoothDamp(const Vec3& current, const Vec3& target, Vec3& velocity, float time, float dt);

// Converts between colours as screens take them and light that can be added up. Alpha stays.
Color toLinear(const Color& color);
Color toGamma(const Color& color);
Color32 toColor32(const Color& color);
Color toColor(const Color32& color);

// Turns in space

// The product of two turns: first b, then a.
Quat operator*(const Quat& a, const Quat& b);
Vec3 operator*(const Quat& turn, const Vec3& v);
// Whether two quaternions turn alike, nearly.
bool operator==(const Quat& a, const Quat& b);
float dot(const Quat& a, const Quat& b);
Quat inverse(const Quat& turn);
Quat normalized(const Quat& turn);
Quat angleAxis(float degrees, const Vec3& axis);
// The turn by three angles, applied about z, then x, then y.
Quat fromEuler(const Vec3& degrees);
Quat fromEuler(float x, float y, float z);
// The angles about the axes that make up a turn, each within 0..360.
Vec3 toEuler(const Quat& turn);
// The turn that takes +z to `forward` and +y as near to `up` as it gets; no turn for
// a zero forward.
Quat lookRotation(const Vec3& forward, const Vec3& up = Vec3::up);
// The turn that takes one direction to the other on the shortest way.
Quat fromTo(const Vec3& from, const Vec3& to);
Quat slerp(const Quat& a, const Quat& b, float t);
float angle(const Quat& a, const Quat& b);

// Matrices for places and directions

Mat4 operator*(const Mat4& a, const Mat4& b);
Vec4 operator*(const Mat4& m, const Vec4& v);
// The inverse of a matrix; all zeros when it has none.
Mat4 inverse(const Mat4& m);
Mat4 moveTurnScale(const Vec3& move, const Quat& turn, const Vec3& scale);
// The matrix from the world to a camera's own space, which looks along -z. Depth on the screen
// runs from -1 to 1.
Mat4 view(const Vec3& position, const Quat& turn);
Mat4 perspective(float verticalDegrees, float ratio, float near, float far);
Mat4 orthographic(float left, float right, float bottom, float top, float near, float far);
// Replaces the near plane of a projection by any plane, which is given in the camera's own space
// and faces away from the camera.
Mat4 withNearPlane(const Mat4& projection, const Plane& plane);
// The matrix that mirrors points at a plane.
Mat4 mirror(const Plane& plane);
// Moves a point by a matrix. When that is a projection, the result is divided by its depth.
Vec3 transformPoint(const Mat4& m, const Vec3& point);
// Turns and scales a direction by a matrix, without moving it.
Vec3 transformDirection(const Mat4& m, const Vec3& direction);

// Planes and boxes

// The smallest box around the eight corners of a transformed box.
Box transformed(const Mat4& m, const Box& box);
// The planes around what a camera sees: left, right, bottom, top, near, far. Their
// normals point inward.
using Frustum = std::array<Plane, 6>;
Frustum frustum(const Mat4& projectionTimesView);
// Whether a camera may see a box: false only when the box lies wholly behind one of the planes.
bool overlaps(const Frustum& planes, const Box& box);
// The distance along a ray to a plane, or none when the ray runs beside the plane or away from it.
std::optional<float> hit(const Ray& ray, const Plane& plane);

// Keys of maps

// Hash and equality by exact value, for the types made of floats and for Vec2i.
struct ExactHash {
  template <class T>
  size_t operator()(const T& value) const {
    return ofWords(words(value));
  }

  // Hashes a float by its value: -0 counts as 0, and not-a-number equals itself.
  template <class T>
  static auto words(const T& value) {
    using Part = std::conditional_t<std::is_same_v<T, Vec2i>, int, float>;
    auto parts = std::bit_cast<std::array<Part, sizeof(T) / sizeof(Part)>>(value);
    for (Part& part : parts) part += 0;
    return std::bit_cast<std::array<uint32_t, sizeof(T) / sizeof(Part)>>(parts);
  }

 private:
  template <size_t N>
  static size_t ofWords(const std::array<uint32_t, N>& words) {
    uint64_t hash = N;
    for (uint32_t word : words) {
      hash = (hash ^ word) * 0x9E3779B97F4A7C15u;
      hash ^= hash >> 32;
    }
    return hash;
  }
};
struct ExactEqual {
  template <class T>
  bool operator()(const T& a, const T& b) const {
    return ExactHash::words(a) == ExactHash::words(b);
  }
};

}  // namespace engine
