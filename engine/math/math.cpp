/*
 * Does the geometry of the engine: vectors, turns, matrices, boxes, planes and colours. Matrices
 * act on column vectors, so in a product the right factor acts first, and the same goes for turns.
 * Vectors too short to have a direction normalize to exactly zero, and the functions that build
 * turns test for that. Cameras combine view and a projection; frustum takes planes from the
 * product, and overlaps tests boxes against them.
 */
#include "engine/math/math.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

namespace {

// Anything of this length or less has no usable direction.
constexpr float shortest = 0.00001f;

template <class T>
T unit(const T& v) {
  float size = length(v);
  // Exactly zero rather than a wild direction: angleAxis, lookRotation and fromTo compare the
  // result with 0.
  return size > shortest ? v / size : T{};
}

template <class T>
T shortened(const T& v, float longest) {
  float size = length(v);
  return size > longest ? v * (longest / size) : v;
}

template <class T>
float angleBetween(const T& from, const T& to) {
  float sizes = std::sqrt(dot(from, from) * dot(to, to));
  if (sizes < 1e-15f) return 0;
  // Rounding can push the cosine slightly beyond 1, where acos gives NaN.
  return std::acos(std::clamp(dot(from, to) / sizes, -1.f, 1.f)) * radiansToDegrees;
}

// Lets damp work on plain floats. It must stand above damp, since a template finds functions for
// built-in types only among those declared before it.
float dot(float a, float b) { return a * b; }

// Moves a value like a critically damped spring would; the polynomial stands for e^x.
template <class T>
T damp(const T& current, const T& target, T& velocity, float time, float dt) {
  if (dt <= 0) return current;
  // The lower limit keeps a time of 0 from dividing by zero.
  float omega = 2 / std::max(time, 0.0001f);
  float x = omega * dt;
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  T away = current - target;
  T push = (velocity + away * omega) * dt;
  // With time 0.2 and dt 0.1, omega is 10, x is 1 and decay about 0.368. From 0 at rest towards
  // 10, away and push are both -10, so next is about 2.63.
  T next = target + (away + push) * decay;
  // A positive product means that the step went past the target, as from 0 to 10.5 when 10 is
  // wanted. The value then stops at the target.
  if (dot(target - current, next - target) > 0) {
    velocity = T{};
    return target;
  }
  velocity = (velocity - push * omega) * decay;
  return next;
}

// Clamping first keeps the number within a byte. Halves go to the even side: 0.5 gives 127.5 and
// so 128.
uint8_t toByte(float x) { return static_cast<uint8_t>(toInt(roundEven(clamp01(x) * 255))); }

bool isZero(const Quat& q) { return dot(q, q) == 0; }

Quat unit(const Quat& q) {
  float size = std::sqrt(dot(q, q));
  // A quaternion without length becomes no turn, so callers get a unit quaternion even for zeros.
  if (size < shortest) return Quat::identity;
  return {q.x / size, q.y / size, q.z / size, q.w / size};
}

// The turn that takes the three axes to these directions.
Quat fromAxes(const Vec3& x, const Vec3& y, const Vec3& z) {
  Quat q;
  // Each branch computes the quaternion times four times one of its parts, and unit removes that
  // factor. The branch is chosen so that this part is not near 0. A half turn about y has a sum of
  // -1 and takes the third branch, which gives {0, 4, 0, 0}.
  if (x.x + y.y + z.z > 0) {
    q = {y.z - z.y, z.x - x.z, x.y - y.x, 1 + x.x + y.y + z.z};
  } else if (x.x >= y.y && x.x >= z.z) {
    q = {1 + x.x - y.y - z.z, x.y + y.x, z.x + x.z, y.z - z.y};
  } else if (y.y >= z.z) {
    q = {x.y + y.x, 1 - x.x + y.y - z.z, y.z + z.y, z.x - x.z};
  } else {
    q = {z.x + x.z, y.z + z.y, 1 - x.x - y.y + z.z, x.y - y.x};
  }
  return unit(q);
}

float fullCircle(float radians) {
  float degrees = radians * radiansToDegrees;
  if (degrees < 0) degrees += 360;
  // A tiny negative angle plus 360 rounds to 360 itself, which has to read as 0.
  return degrees < 360 ? degrees : 0;
}

// Any vector at right angles to v. It is as upright as possible, so that a figure that turns round
// about it stays on its feet.
Vec3 anyAcross(const Vec3& v) {
  Vec3 across = Vec3::up * dot(v, v) - v * v.y;
  // Both sides grow with the fourth power of v's length, so the test depends on direction alone.
  // When v is nearly upright, the cross product with right takes over.
  return dot(across, across) > 1e-6f * dot(v, v) * dot(v, v) ? across : cross(v, Vec3::right);
}

}  // namespace

bool Rect::contains(const Vec2& point) const {
  // The lower edges belong to the rectangle and the upper ones don't, so a point on a shared edge
  // is in one of two neighbours.
  return point.x >= x && point.x < right() && point.y >= y && point.y < top();
}

bool Rect::overlaps(const Rect& other) const {
  // Rectangles that merely touch don't overlap.
  return other.right() > x && other.x < right() && other.top() > y && other.y < top();
}

bool RectInt::contains(const Vec2i& point) const {
  return point.x >= x && point.x < right() && point.y >= y && point.y < top();
}

bool RectInt::overlaps(const RectInt& other) const {
  return other.right() > x && other.x < right() && other.top() > y && other.y < top();
}

Vec3 Ray::at(float distance) const { return origin + direction * distance; }

Plane Plane::through(const Vec3& point, const Vec3& normal) {
  Vec3 n = normalized(normal);
  // The sign makes distanceTo give 0 at the point. A plane through (0, 2, 0) facing up has
  // distance -2, and (0, 5, 0) is 3 above it.
  return {n, -dot(n, point)};
}

float Plane::distanceTo(const Vec3& point) const { return dot(normal, point) + distance; }

Box Box::between(const Vec3& min, const Vec3& max) { return {(min + max) / 2, (max - min) / 2}; }
Vec3 Box::min() const { return center - extents; }
Vec3 Box::max() const { return center + extents; }

// The box keeps what it held, so a default box would stay around its own centre; start from a
// first point instead.
void Box::grow(const Vec3& point) { grow(Box{point, {}}); }

void Box::grow(const Box& other) {
  *this = between(lowest(min(), other.min()), highest(max(), other.max()));
}

float roundEven(float x) { return std::nearbyint(x); }
double roundEven(double x) { return std::nearbyint(x); }

Vec3 cross(const Vec3& a, const Vec3& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

float length(const Vec2& v) { return std::sqrt(dot(v, v)); }
float length(const Vec3& v) { return std::sqrt(dot(v, v)); }
float distance(const Vec2& a, const Vec2& b) { return length(b - a); }
float distance(const Vec3& a, const Vec3& b) { return length(b - a); }
Vec3 lowest(const Vec3& a, const Vec3& b) {
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
Vec3 highest(const Vec3& a, const Vec3& b) {
  return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}

Vec2 normalized(const Vec2& v) { return unit(v); }
Vec3 normalized(const Vec3& v) { return unit(v); }
Quat normalized(const Quat& turn) { return unit(turn); }
Vec2 clampLength(const Vec2& v, float longest) { return shortened(v, longest); }
Vec3 clampLength(const Vec3& v, float longest) { return shortened(v, longest); }
float angle(const Vec2& from, const Vec2& to) { return angleBetween(from, to); }
float angle(const Vec3& from, const Vec3& to) { return angleBetween(from, to); }

float signedYaw(const Vec3& from, const Vec3& to) {
  float unsignedAngle = angle(from, to);
  // Turning from forward to right is positive. The size is the full angle between the vectors,
  // including any difference in height.
  return cross(from, to).y < 0 ? -unsignedAngle : unsignedAngle;
}

float inverseLerp(float a, float b, float value) {
  // Equal ends would divide by zero. Ends in falling order work, too: from 10 to 0, the value 2
  // gives 0.8.
  return a == b ? 0 : clamp01((value - a) / (b - a));
}

// Direction and length are blended apart: halfway from (2, 0, 0) to (0, 4, 0) lies a vector of
// length 3 at 45 degrees.
Vec3 slerp(const Vec3& a, const Vec3& b, float t) {
  t = clamp01(t);
  float sizeA = length(a), sizeB = length(b);
  if (sizeA < shortest || sizeB < shortest) return lerpUnclamped(a, b, t);
  Vec3 from = a / sizeA, to = b / sizeB;
  float size = lerpUnclamped(sizeA, sizeB, t);
  float cosine = dot(from, to);
  // Nearly equal directions have a cross product too small to serve as an axis, and the straight
  // blend hardly differs from the turn.
  if (cosine > 0.99999f) return normalized(lerpUnclamped(from, to, t)) * size;
  Vec3 axis = cross(from, to);
  // Opposite directions have no single axis to turn about, so any will do.
  if (dot(axis, axis) < 1e-7f) axis = anyAcross(from);
  return angleAxis(angle(from, to) * t, axis) * from * size;
}

float smoothDamp(float current, float target, float& velocity, float time, float dt) {
  return damp(current, target, velocity, time, dt);
}
Vec2 smoothDamp(const Vec2& current, const Vec2& target, Vec2& velocity, float time, float dt) {
  return damp(current, target, velocity, time, dt);
}
Vec3 smoothDamp(const Vec3& current, const Vec3& target, Vec3& velocity, float time, float dt) {
  return damp(current, target, velocity, time, dt);
}

// Follows the sRGB curve, which is straight near black: 0.5 becomes about 0.214. Alpha isn't a
// brightness and stays as it is.
Color toLinear(const Color& color) {
  auto linear = [](float x) {
    return x <= 0.04045f ? x / 12.92f : std::pow((x + 0.055f) / 1.055f, 2.4f);
  };
  return {linear(color.r), linear(color.g), linear(color.b), color.a};
}

Color toGamma(const Color& color) {
  auto gamma = [](float x) {
    return x <= 0.0031308f ? x * 12.92f : 1.055f * std::pow(x, 1 / 2.4f) - 0.055f;
  };
  return {gamma(color.r), gamma(color.g), gamma(color.b), color.a};
}

Color32 toColor32(const Color& c) { return {toByte(c.r), toByte(c.g), toByte(c.b), toByte(c.a)}; }
Color toColor(const Color32& c) { return {c.r / 255.f, c.g / 255.f, c.b / 255.f, c.a / 255.f}; }

Quat operator*(const Quat& a, const Quat& b) {
  // An all-zero quaternion counts as no turn; multiplied out, it would wipe out the other one.
  if (isZero(a)) return b;
  if (isZero(b)) return a;
  return {
      a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
      a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

// Gives the turned vector without building a matrix. The turn must have length 1, or the result is
// distorted.
Vec3 operator*(const Quat& turn, const Vec3& v) {
  Vec3 axis{turn.x, turn.y, turn.z};
  Vec3 twice = cross(axis, v) * 2;
  return v + twice * turn.w + cross(axis, twice);
}

bool operator==(const Quat& a, const Quat& b) {
  // For unit quaternions this accepts turns up to about 0.16 degrees apart. A quaternion and its
  // negative compare as different here, though angle gives 0 for them.
  return dot(a, b) > 0.999999f || (isZero(a) && isZero(b));
}

float dot(const Quat& a, const Quat& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
// Flipping the axis inverts a turn of length 1; other lengths would need a division.
Quat inverse(const Quat& turn) { return {-turn.x, -turn.y, -turn.z, turn.w}; }

Quat angleAxis(float degrees, const Vec3& axis) {
  Vec3 n = normalized(axis);
  if (dot(n, n) == 0) return Quat::identity;
  // Quaternions hold half the angle: 90 degrees about up gives y and w of about 0.707.
  float half = degrees * degreesToRadians / 2;
  n *= std::sin(half);
  return {n.x, n.y, n.z, std::cos(half)};
}

Quat fromEuler(const Vec3& degrees) {
  // The rightmost turn acts first: about z, then x, then y. toEuler takes the angles apart in the
  // same order.
  return angleAxis(degrees.y, Vec3::up) * angleAxis(degrees.x, Vec3::right) *
         angleAxis(degrees.z, Vec3::forward);
}
Quat fromEuler(float x, float y, float z) { return fromEuler({x, y, z}); }

Vec3 toEuler(const Quat& turn) {
  Quat q = unit(turn);
  // The angles about x and y follow from where the turn takes +z.
  Vec3 z = q * Vec3::forward;
  float flat = std::hypot(z.x, z.z);
  // Since flat is never negative, x lies within 90 degrees of level. Looking up by 30 degrees
  // gives 330.
  float x = fullCircle(std::atan2(-z.y, flat));
  // When something looks straight up or down, y and z turn about the same line: all of
  // it counts as y.
  if (flat < 0.001f) {
    // Here z points along the vertical and tells nothing about y, so the turned right axis has to.
    Vec3 side = q * Vec3::right;
    return {x, fullCircle(std::atan2(-side.z, side.x)), 0};
  }
  // The turn about y doesn't change heights, and the one about x scales both heights alike, so
  // their ratio gives z.
  return {x, fullCircle(std::atan2(z.x, z.z)),
          fullCircle(std::atan2((q * Vec3::right).y, (q * Vec3::up).y))};
}

Quat lookRotation(const Vec3& forward, const Vec3& up) {
  Vec3 z = normalized(forward);
  if (dot(z, z) == 0) return Quat::identity;
  Vec3 x = normalized(cross(up, z));
  // When up lies along forward, no side axis follows from it, so the shortest turn from +z is
  // taken.
  if (dot(x, x) == 0) return fromTo(Vec3::forward, z);
  // The second axis is worked out anew, since up needn't be at right angles to forward.
  return fromAxes(x, cross(z, x), z);
}

Quat fromTo(const Vec3& from, const Vec3& to) {
  Vec3 a = normalized(from), b = normalized(to);
  if (dot(a, a) == 0 || dot(b, b) == 0) return Quat::identity;
  float cosine = dot(a, b);
  // For opposite directions the formula below would give almost zero, so it becomes a half turn
  // about any vector across.
  if (cosine < -0.9999999f) return angleAxis(180, anyAcross(a));
  Vec3 axis = cross(a, b);
  // The cross product has the length of the sine, and sine to 1 + cosine is as the sine to the
  // cosine of half the angle. At right angles both parts are 1, and unit makes them 0.707.
  return unit(Quat{axis.x, axis.y, axis.z, 1 + cosine});
}

Quat slerp(const Quat& a, const Quat& b, float t) {
  t = clamp01(t);
  Quat from = unit(a), to = unit(b);
  float cosine = dot(from, to);
  // A quaternion and its negative are the same turn: the nearer one gives the shorter way.
  float sign = cosine < 0 ? -1 : 1;
  cosine = std::min(cosine * sign, 1.f);
  float partA = 1 - t, partB = t;
  // For nearly equal turns the sine of the arc is close to 0, so the plain weights stay; unit
  // corrects the length at the end.
  if (cosine < 0.9995f) {
    float arc = std::acos(cosine);
    partA = std::sin(arc * (1 - t)) / std::sin(arc);
    partB = std::sin(arc * t) / std::sin(arc);
  }
  partB *= sign;
  return unit(Quat{from.x * partA + to.x * partB, from.y * partA + to.y * partB,
                   from.z * partA + to.z * partB, from.w * partA + to.w * partB});
}

float angle(const Quat& a, const Quat& b) {
  // The absolute value makes a quaternion and its negative count as the same turn.
  float cosine = std::min(std::abs(dot(unit(a), unit(b))), 1.f);
  return cosine > 0.999999f ? 0 : 2 * std::acos(cosine) * radiansToDegrees;
}

Mat4 operator*(const Mat4& a, const Mat4& b) {
  Mat4 result;
  for (int column = 0; column < 4; ++column) {
    for (int row = 0; row < 4; ++row) {
      float sum = 0;
      for (int i = 0; i < 4; ++i) sum += a.at(row, i) * b.at(i, column);
      result.at(row, column) = sum;
    }
  }
  return result;
}

Vec4 operator*(const Mat4& m, const Vec4& v) {
  auto row = [&](int i) {
    return m.at(i, 0) * v.x + m.at(i, 1) * v.y + m.at(i, 2) * v.z + m.at(i, 3) * v.w;
  };
  return {row(0), row(1), row(2), row(3)};
}

// Inverts by Gauss and Jordan, with the largest pivot of each column. It works in doubles, because
// far planes and small scales lie many powers of ten apart.
Mat4 inverse(const Mat4& matrix) {
  // The left half starts as the matrix and the right half as identity. The steps that turn the
  // left into identity turn the right into the inverse.
  double rows[4][8] = {};
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) rows[row][column] = matrix.at(row, column);
    rows[row][4 + row] = 1;
  }
  for (int i = 0; i < 4; ++i) {
    int pivot = i;
    for (int row = i + 1; row < 4; ++row) {
      if (std::abs(rows[row][i]) > std::abs(rows[pivot][i])) pivot = row;
    }
    // A column without a pivot means that there is no inverse; the caller then gets a default
    // Mat4.
    if (rows[pivot][i] == 0) return {};
    std::swap(rows[i], rows[pivot]);
    double scale = 1 / rows[i][i];
    for (double& cell : rows[i]) cell *= scale;
    for (int row = 0; row < 4; ++row) {
      if (row == i) continue;
      double factor = rows[row][i];
      // Clears column i in the rows above as well as below, so no pass back up is needed.
      for (int column = 0; column < 8; ++column) rows[row][column] -= factor * rows[i][column];
    }
  }
  Mat4 result;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) {
      result.at(row, column) = static_cast<float>(rows[row][4 + column]);
    }
  }
  return result;
}

Mat4 moveTurnScale(const Vec3& move, const Quat& turn, const Vec3& scale) {
  // The turned axes are written out for speed: everything that moves in the scene
  // comes through here.
  float xx = 2 * turn.x * turn.x, yy = 2 * turn.y * turn.y, zz = 2 * turn.z * turn.z;
  float xy = 2 * turn.x * turn.y, xz = 2 * turn.x * turn.z, yz = 2 * turn.y * turn.z;
  float xw = 2 * turn.x * turn.w, yw = 2 * turn.y * turn.w, zw = 2 * turn.z * turn.w;
  Vec3 x = Vec3{1 - yy - zz, xy + zw, xz - yw} * scale.x;
  Vec3 y = Vec3{xy - zw, 1 - xx - zz, yz + xw} * scale.y;
  Vec3 z = Vec3{xz + yw, yz - xw, 1 - xx - yy} * scale.z;
  // The numbers run column by column: three scaled axes, then the move. A point is thus scaled,
  // turned and moved, in this order.
  return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, move.x, move.y, move.z, 1}};
}

Mat4 view(const Vec3& position, const Quat& turn) {
  // The view undoes the camera's place, so the turn goes back and the position is turned with it.
  Quat back = inverse(turn);
  Mat4 result = moveTurnScale(back * -position, back, Vec3::one);
  // Cameras look along +z, while the projections here expect what is in front at negative z.
  for (int column = 0; column < 4; ++column) result.at(2, column) *= -1;
  return result;
}

Mat4 perspective(float verticalDegrees, float ratio, float near, float far) {
  // At 90 degrees this is 1, and a wider angle makes it smaller.
  float focus = 1 / std::tan(verticalDegrees * degreesToRadians / 2);
  Mat4 result;
  result.at(0, 0) = focus / ratio;
  result.at(1, 1) = focus;
  result.at(2, 2) = -(far + near) / (far - near);
  // Together with the entry above, this puts the near distance at depth -1 and the far one at 1
  // after the division by w.
  result.at(2, 3) = -2 * far * near / (far - near);
  // Makes w the distance in front of the camera, so that dividing by it shrinks what is far.
  result.at(3, 2) = -1;
  return result;
}

Mat4 orthographic(float left, float right, float bottom, float top, float near, float far) {
  // These lines are columns, not rows; the last two hold the move. The last row is 0, 0, 0, 1, so
  // w stays 1 and nothing shrinks with distance.
  return {{2 / (right - left), 0, 0, 0,  //
           0, 2 / (top - bottom), 0, 0,  //
           0, 0, -2 / (far - near), 0,   //
           -(right + left) / (right - left), -(top + bottom) / (top - bottom),
           -(far + near) / (far - near), 1}};
}

// The plane must be in the camera's space, which is what the projection takes in.
Mat4 withNearPlane(const Mat4& projection, const Plane& plane) {
  auto sign = [](float x) { return static_cast<float>((x > 0) - (x < 0)); };
  Vec4 wanted{plane.normal.x, plane.normal.y, plane.normal.z, plane.distance};
  // The new far plane goes through the corner of the old one that is opposite to the new near
  // plane, so this corner stays within the depth range.
  Vec4 corner = inverse(projection) * Vec4{sign(wanted.x), sign(wanted.y), 1, 1};
  // The corner has w = 1 after projection, so the new far plane passes through it when its product
  // with the plane is 2.
  wanted = wanted * divide(2.f, dot(wanted, corner));
  Mat4 result = projection;
  // The near plane is where the third and fourth rows add up to 0. Subtracting the fourth row from
  // the wanted plane makes their sum that plane.
  result.at(2, 0) = wanted.x - projection.at(3, 0);
  result.at(2, 1) = wanted.y - projection.at(3, 1);
  result.at(2, 2) = wanted.z - projection.at(3, 2);
  result.at(2, 3) = wanted.w - projection.at(3, 3);
  return result;
}

Mat4 mirror(const Plane& plane) {
  const Vec3& n = plane.normal;
  float parts[] = {n.x, n.y, n.z, plane.distance};
  Mat4 result = Mat4::identity;
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 4; ++column) {
      // Moves a point by twice its distance along the normal, which must have length 1. At a plane
      // of height 2, a point at height 5 lands at -1.
      result.at(row, column) -= 2 * parts[row] * parts[column];
    }
  }
  return result;
}

Vec3 transformPoint(const Mat4& m, const Vec3& point) {
  Vec4 result = m * Vec4{point.x, point.y, point.z, 1};
  Vec3 moved{result.x, result.y, result.z};
  // Without perspective w is 1 and no division is needed; at 0 there is no finite point to divide
  // for.
  return result.w == 1 || result.w == 0 ? moved : moved / result.w;
}

Vec3 transformDirection(const Mat4& m, const Vec3& direction) {
  // With w = 0 the matrix's move has no effect, but its scale does.
  Vec4 result = m * Vec4{direction.x, direction.y, direction.z, 0};
  return {result.x, result.y, result.z};
}

Box transformed(const Mat4& m, const Box& box) {
  bool isProjection = m.at(3, 0) != 0 || m.at(3, 1) != 0 || m.at(3, 2) != 0 || m.at(3, 3) != 1;
  if (!isProjection) {  // without perspective the turned axes alone tell how far the box reaches
    // Absolute values add up the axes' largest shares: a cube of half size 1, turned by 45 degrees
    // about y, reaches about 1.41 along x.
    auto reach = [&](int row) {
      return std::abs(m.at(row, 0)) * box.extents.x + std::abs(m.at(row, 1)) * box.extents.y +
             std::abs(m.at(row, 2)) * box.extents.z;
    };
    return {transformPoint(m, box.center), {reach(0), reach(1), reach(2)}};
  }
  Vec3 ends[] = {box.min(), box.max()};
  Box result{transformPoint(m, ends[0]), {}};
  for (int corner = 1; corner < 8; ++corner) {
    // The three bits of the number choose the low or high end for x, y and z: corner 5 is high,
    // low, high.
    result.grow(
        transformPoint(m, {ends[corner & 1].x, ends[corner >> 1 & 1].y, ends[corner >> 2 & 1].z}));
  }
  return result;
}

Frustum frustum(const Mat4& m) {
  Frustum planes;
  for (int i = 0; i < 6; ++i) {
    float sign = i % 2 == 0 ? 1 : -1;
    // A visible point has x, y and z between -w and w, so w plus or minus each of them is not
    // negative. Each such sum is a plane whose normal points inwards.
    auto part = [&](int column) { return m.at(3, column) + sign * m.at(i / 2, column); };
    Vec3 normal{part(0), part(1), part(2)};
    float size = length(normal);
    // Dividing by the normal's length turns plane values into real distances, which overlaps
    // needs.
    if (size > 0) planes[i] = {normal / size, part(3) / size};
  }
  return planes;
}

bool overlaps(const Frustum& planes, const Box& box) {
  for (const Plane& plane : planes) {
    const Vec3 &n = plane.normal, &e = box.extents;
    // This is how far the box extends along the normal, whichever corner that is.
    float reach = std::abs(n.x) * e.x + std::abs(n.y) * e.y + std::abs(n.z) * e.z;
    // One plane with the whole box behind it settles the matter. A box near an edge of the frustum
    // may pass though it is outside, since the planes are tested one by one.
    if (plane.distanceTo(box.center) < -reach) return false;
  }
  return true;
}

std::optional<float> hit(const Ray& ray, const Plane& plane) {
  float approach = dot(ray.direction, plane.normal);
  // A ray along the plane has no single hit, even when it lies within it.
  if (std::abs(approach) < 1e-6f) return std::nullopt;
  // Counts in lengths of the direction, as Ray::at does. From height 10 straight down to the
  // ground, approach is -1 and the result 10. Either side of the plane can be hit.
  float distance = -plane.distanceTo(ray.origin) / approach;
  if (distance < 0) return std::nullopt;
  return distance;
}

}  // namespace engine
