/*
 * Scatters points by growing outward from a first one. Sample checks the settings and makes one
 * Sampling, whose Run draws a point from the active list, tries new ones in a ring around it, and
 * drops it from the list when no try finds a place. The shape and the distances are static members
 * of Poisson that are read while the sampling runs, so they must be set beforehand. The result
 * holds at least the first point, even when TotalCount is 0.
 */
#include "client/world/map/toolkit/poisson.h"

#include <cmath>
#include <numbers>

#include "client/core/random_helper.h"
#include "engine/assets/builtin.h"
#include "engine/base/error.h"
#include "engine/frame/loop.h"
#include "engine/graphics/byte_texture.h"
#include "engine/math/random.h"

namespace client {

using engine::distance;
using engine::toInt;
using engine::Vec2;
using engine::Vec2i;

namespace {

float Random01() { return static_cast<float>(RandomHelper::Random.NextDouble()); }

// The texture that tells distances. It is looked for once.
Ref<engine::ByteTexture> Noise() {
  struct Kept {
    Ref<engine::ByteTexture> texture;
    // Set even when the load yields nothing, so a missing texture is not looked for again.
    bool isLoaded = false;
  };
  static auto& kept = engine::Loop::untilEnd<Kept>();
  if (!kept.isLoaded) kept = {engine::Builtin::load<engine::ByteTexture>("dimian_02"), true};
  return kept.texture;
}

// One run of the sampling. The points lie in a grid, so that only near cells have to be looked at.
class Sampling {
 public:
  // The corners may come in any order. With a MaxRadius of 2 a cell is about 1.41 wide, and a
  // width of 10 gives 7 + 1 = 8 columns, the last one for the remainder.
  Sampling(Vec2 one, Vec2 other, std::optional<float> rejectionDistance)
      : corner_{std::min(one.x, other.x), std::min(one.y, other.y)},
        end_{std::max(one.x, other.x), std::max(one.y, other.y)},
        size_(end_ - corner_),
        rejectionDistance_(rejectionDistance),
        cellSize_(Poisson::MaxRadius / std::numbers::sqrt2_v<float>),
        columns_(toInt(size_.x / cellSize_) + 1),
        rows_(toInt(size_.y / cellSize_) + 1),
        grid_(static_cast<size_t>(columns_) * rows_) {
    if (Poisson::IsUseNoiseDistance) noise_ = Noise();
  }

  std::vector<Vec2> Run(int pointsPerIteration) {
    AddFirstPoint();
    do {
      int chosen = RandomHelper::Random.Next(static_cast<int>(active_.size()));
      Vec2 around = active_[chosen];
      bool found = false;
      // The tries go on after a success, so one round may add several points. The chosen point
      // then stays active and may be drawn again.
      for (int i = 0; i < pointsPerIteration && !IsFull(); ++i) found |= AddNextPoint(around);
      if (!found) active_.erase(active_.begin() + chosen);
    } while (!active_.empty() && !IsFull());
    return std::move(points_);
  }

 private:
  bool IsFull() const { return static_cast<int>(points_.size()) >= Poisson::TotalCount; }

  void AddFirstPoint() {
    Vec2 point = corner_ + size_ / 2;  // if no other place is near enough to it
    // Without a rejection distance the first draw is taken at once.
    for (int tries = 0; tries < 1000; ++tries) {
      const float x = Random01(), y = Random01();
      const Vec2 place = corner_ + Vec2{x * size_.x, y * size_.y};
      if (IsRejected(place) && !(Poisson::IsCircle && Poisson::IsInCircle(place))) continue;
      point = place;
      break;
    }
    Add(point);
  }

  bool AddNextPoint(Vec2 around) {
    Vec2 point = Poisson::GenerateRandomAround(around, Poisson::MaxRadius);
    bool inside =
        point.x >= corner_.x && point.x < end_.x && point.y > corner_.y && point.y < end_.y;
    // The bounds are tested first, because the cell and the texture pixel are computed from the
    // offset to the corner and would be out of range for a point beyond the rectangle.
    if (!inside || IsRejected(point) || IsCrowded(point)) return false;
    if (Poisson::IsCircle && !Poisson::IsInCircle(point)) return false;
    Add(point);
    return true;
  }

  bool IsRejected(Vec2 point) const {
    return rejectionDistance_ && distance(point, corner_ + size_ / 2) > *rejectionDistance_;
  }

  bool IsCrowded(Vec2 point) const {
    Vec2i cell = CellOf(point);
    // Two cells to each side reach at least 1.41 times MaxRadius. A cell holds a list, since
    // points closer than MaxRadius can share one.
    for (int x = std::max(0, cell.x - 2); x < std::min(columns_, cell.x + 3); ++x) {
      for (int y = std::max(0, cell.y - 2); y < std::min(rows_, cell.y + 3); ++y) {
        float nearest = DistanceAt(point);
        for (Vec2 other : grid_[x * rows_ + y]) {
          if (distance(other, point) < nearest) return true;
        }
      }
    }
    return false;
  }

  // How far from others a point must be at a place. By chance, it is another distance
  // for each cell.
  float DistanceAt(Vec2 point) const {
    float min = Poisson::MinRadius, max = Poisson::MaxRadius;
    // With radii 1 and 3, a draw of 0.5 gives 1 + 0.5 * 3 * 0.5 = 1.75. It comes from
    // engine::Random, while positions come from RandomHelper, so repeating a scatter takes the
    // same state in both.
    if (!Poisson::IsUseNoiseDistance) return min + engine::Random::value() * max * 0.5f;
    // With radii 1 and 3, a byte of 255 gives 1, and a byte of 0 or a missing texture gives 3.
    return min + (1 - NoiseAt(point)) * (max - min);
  }
  float NoiseAt(Vec2 point) const {
    if (!noise_) return 0;
    Vec2 place = point - corner_;
    return noise_->at(toInt(noise_->width * place.x / size_.x),
                      toInt(noise_->height * place.y / size_.y)) /
           255.0f;
  }

  void Add(Vec2 point) {
    active_.push_back(point);
    points_.push_back(point);
    Vec2i cell = CellOf(point);
    grid_[cell.x * rows_ + cell.y].push_back(point);
  }
  Vec2i CellOf(Vec2 point) const {
    Vec2 place = (point - corner_) / cellSize_;
    return {std::min(toInt(place.x), columns_ - 1), std::min(toInt(place.y), rows_ - 1)};
  }

  // Members are initialised in the order declared here: the size needs both corners, the columns
  // and rows need the cell size, and the grid needs them all.
  Vec2 corner_, end_, size_;
  std::optional<float> rejectionDistance_;
  float cellSize_;
  int columns_, rows_;
  std::vector<std::vector<Vec2>> grid_;  // the points in each cell
  Ref<engine::ByteTexture> noise_;
  std::vector<Vec2> active_, points_;
};

}  // namespace

std::vector<Vec2> Poisson::SampleCircle(Vec2 center, float radius, int pointsPerIteration) {
  LUA_STATIC(Poisson, SampleCircle, center, radius, pointsPerIteration);
  // Sampling reads these three through IsInCircle, so they are set before Sample runs. They keep
  // their values afterwards, until SampleRectangle turns IsCircle off.
  IsCircle = true;
  Center = center;
  R = radius;
  Vec2 half{radius, radius};
  return Sample(center - half, center + half, radius, pointsPerIteration);
}

std::vector<Vec2> Poisson::SampleRectangle(Vec2 topLeft, Vec2 lowerRight) {
  LUA_STATIC(Poisson, SampleRectangle, topLeft, lowerRight);
  return SampleRectangle(topLeft, lowerRight, DefaultPointsPerIteration);
}

std::vector<Vec2> Poisson::SampleRectangle(Vec2 topLeft, Vec2 lowerRight, int pointsPerIteration) {
  LUA_STATIC_N(2, Poisson, SampleRectangle, topLeft, lowerRight, pointsPerIteration);
  IsCircle = false;
  return Sample(topLeft, lowerRight, std::nullopt, pointsPerIteration);
}

std::vector<Vec2> Poisson::Sample(Vec2 topLeft, Vec2 lowerRight,
                                  std::optional<float> rejectionDistance, int pointsPerIteration) {
  LUA_STATIC(Poisson, Sample, topLeft, lowerRight, rejectionDistance, pointsPerIteration);
  // Written as a negation so that NaN is refused as well. A MaxRadius of 0 would make the cell
  // size 0, by which the constructor divides.
  if (!(MaxRadius > 0) || rejectionDistance.value_or(0) < 0) {
    throw engine::Error("Distances must be above 0");
  }
  return Sampling(topLeft, lowerRight, rejectionDistance).Run(pointsPerIteration);
}

bool Poisson::IsInCircle(Vec2 point) {
  LUA_STATIC(Poisson, IsInCircle, point);
  return distance(point, Center) <= R;
}

Vec2 Poisson::GenerateRandomAround(Vec2 center, float minimumDistance) {
  LUA_STATIC(Poisson, GenerateRandomAround, center, minimumDistance);
  // The ring reaches from one to two times the distance: for 2, a draw of 0.25 gives 2.5.
  float radius = minimumDistance * (1 + Random01());
  float angle = 2 * std::numbers::pi_v<float> * Random01();
  return center + Vec2{std::sin(angle), std::cos(angle)} * radius;
}

}  // namespace client
