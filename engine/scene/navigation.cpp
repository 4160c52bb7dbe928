#include "engine/scene/navigation.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <algorithm>
#include <map>
#include <memory>

#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/graphics/mesh.h"

namespace engine {

REGISTER_TYPE(NavigationGround);

namespace {

using Short = unsigned short;
constexpr int corners = 3;        // of a polygon
constexpr Short border = 0xffff;  // instead of a neighbour
constexpr int mostVertices = 0xfffe, mostTriangles = 0x7fff;
constexpr float finest = 1.0f / 0xfff0;  // places are stored as parts of the whole extent
// How far beside the ground an end may lie, and how far above or below it.
constexpr float besides = 0.5f, above = 10;

struct MeshEnd {
  void operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }
  void operator()(dtNavMeshQuery* query) const { dtFreeNavMeshQuery(query); }
};

struct Ground {
  std::vector<Ref<Mesh>> meshes;
  // Made of them at the first question after a change.
  bool current = true;
  std::vector<Vec3> vertices;
  std::vector<int> triangles;
  std::unique_ptr<dtNavMesh, MeshEnd> mesh;
  std::unique_ptr<dtNavMeshQuery, MeshEnd> query;
  std::vector<dtPolyRef> way;
  std::vector<Vec3> places;
};

Ground& state() {
  static Ground& ground = Loop::untilEnd<Ground>();
  return ground;
}

void check(dtStatus status) {
  if (dtStatusFailed(status)) throw Error("The navigation ground can't be built");
}

// One list of triangles, for which corners at the same place are one.
class Builder {
 public:
  explicit Builder(Ground& ground) : ground_(ground) {
    low_ = high_ = ground.vertices.front();
    for (const Vec3& vertex : ground.vertices) {
      low_ = lowest(low_, vertex);
      high_ = highest(high_, vertex);
    }
    Vec3 extent = high_ - low_;
    step_ = std::max({extent.x, extent.y, extent.z}) * finest;
    if (step_ <= 0) return;
    for (size_t i = 0; i + 2 < ground.triangles.size(); i += 3) addTriangle(&ground.triangles[i]);
  }

  void build() {
    size_t count = polygons_.size() / (2 * corners);
    if (count == 0) return;
    if (std::ssize(vertices_) / 3 > mostVertices || count > mostTriangles) {
      throw Error("The navigation ground has more than 32767 triangles");
    }
    std::vector<Short> flags(count, 1);
    std::vector<unsigned char> areas(count, 0);
    dtNavMeshCreateParams params{};
    params.verts = vertices_.data();
    params.vertCount = static_cast<int>(vertices_.size() / 3);
    params.polys = polygons_.data();
    params.polyFlags = flags.data();
    params.polyAreas = areas.data();
    params.polyCount = static_cast<int>(count);
    params.nvp = corners;
    std::copy_n(&low_.x, 3, params.bmin);
    std::copy_n(&high_.x, 3, params.bmax);
    params.cs = params.ch = step_;
    params.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&params, &data, &size)) check(DT_FAILURE);
    ground_.mesh.reset(dtAllocNavMesh());
    check(ground_.mesh->init(data, size, DT_TILE_FREE_DATA));
    ground_.query.reset(dtAllocNavMeshQuery());
    // As many as there are, so that a search never gives up.
    check(ground_.query->init(ground_.mesh.get(), std::min<int>(count * corners + 64, 0xffff)));
    ground_.way.resize(count);
    ground_.places.resize(count + 2);
  }

 private:
  Short vertex(const Vec3& place) {
    std::array<Short, 3> key;
    for (int axis = 0; axis < 3; ++axis) {
      key[axis] = static_cast<Short>(((&place.x)[axis] - (&low_.x)[axis]) / step_ + 0.5f);
    }
    auto [found, isNew] = known_.try_emplace(key, known_.size());
    if (isNew) vertices_.insert(vertices_.end(), key.begin(), key.end());
    return static_cast<Short>(found->second);
  }

  void addTriangle(const int* from) {
    std::array<Vec3, 3> places;
    for (int i = 0; i < 3; ++i) places[i] = ground_.vertices.at(from[i]);
    Vec3 one = places[1] - places[0], other = places[2] - places[0];
    float turn = one.x * other.z - other.x * one.z;
    if (turn > 0) std::swap(places[1], places[2]);  // clockwise from above
    std::array<Short, 3> ids{vertex(places[0]), vertex(places[1]), vertex(places[2])};
    bool flat = turn == 0 || ids[0] == ids[1] || ids[1] == ids[2] || ids[2] == ids[0];
    if (flat) return;
    auto place = polygons_.size();
    polygons_.insert(polygons_.end(), ids.begin(), ids.end());
    polygons_.insert(polygons_.end(), corners, border);
    for (int side = 0; side < 3; ++side) join(ids[side], ids[(side + 1) % 3], place, side);
  }

  void join(Short from, Short to, size_t place, int side) {
    sides_[{from, to}] = place + corners + side;
    auto opposite = sides_.find({to, from});
    if (opposite == sides_.end()) return;
    constexpr size_t length = 2 * corners;
    polygons_[place + corners + side] = static_cast<Short>(opposite->second / length);
    polygons_[opposite->second] = static_cast<Short>(place / length);
  }

  Ground& ground_;
  Vec3 low_, high_;
  float step_ = 0;
  std::map<std::array<Short, 3>, size_t> known_;
  std::vector<Short> vertices_;
  std::vector<Short> polygons_;  // for each three vertices, then the neighbours at its sides
  std::map<std::pair<Short, Short>, size_t> sides_;  // where the neighbour stands
};

void gather(Ground& ground) {
  ground.vertices.clear();
  ground.triangles.clear();
  for (const Ref<Mesh>& mesh : ground.meshes) {
    if (!mesh) continue;
    int first = static_cast<int>(ground.vertices.size());
    ground.vertices.insert(ground.vertices.end(), mesh->vertices.begin(), mesh->vertices.end());
    for (int corner : mesh->triangles) ground.triangles.push_back(first + corner);
  }
}

Ground& current() {
  requireMainThread();
  Ground& ground = state();
  if (std::exchange(ground.current, true)) return ground;
  ground.query.reset();
  ground.mesh.reset();
  gather(ground);
  if (!ground.vertices.empty()) Builder(ground).build();
  return ground;
}

struct End {
  dtPolyRef polygon = 0;
  Vec3 place;
};

End endNear(const Ground& ground, const Vec3& place) {
  dtQueryFilter all;
  const Vec3 reach{besides, above, besides};
  End end;
  ground.query->findNearestPoly(&place.x, &reach.x, &all, &end.polygon, &end.place.x);
  float x = end.place.x - place.x, z = end.place.z - place.z;
  if (x * x + z * z > besides * besides) end.polygon = 0;
  return end;
}

}  // namespace

void Navigation::add(const Ref<Mesh>& ground) {
  requireMainThread();
  state().meshes.push_back(ground);
  state().current = false;
}

void Navigation::remove(const Ref<Mesh>& ground) {
  requireMainThread();
  auto found = std::ranges::find(state().meshes, ground);
  if (found == state().meshes.end()) return;
  state().meshes.erase(found);
  state().current = false;
}

const std::vector<Vec3>& Navigation::vertices() { return current().vertices; }
const std::vector<int>& Navigation::triangles() { return current().triangles; }

void Navigation::path(const Vec3& from, const Vec3& to, NavigationPath& result) {
  result.state = NavigationPath::State::Invalid;
  result.corners.clear();
  Ground& ground = current();
  if (!ground.query) return;
  End start = endNear(ground, from), end = endNear(ground, to);
  if (!start.polygon || !end.polygon) return;
  dtQueryFilter all;
  int count = 0;
  ground.query->findPath(start.polygon, end.polygon, &start.place.x, &end.place.x, &all,
                         ground.way.data(), &count, static_cast<int>(ground.way.size()));
  if (count == 0) return;
  bool whole = ground.way[count - 1] == end.polygon;
  if (!whole) {
    Vec3 there = end.place;
    ground.query->closestPointOnPoly(ground.way[count - 1], &there.x, &end.place.x, nullptr);
  }
  int places = 0;
  ground.query->findStraightPath(&start.place.x, &end.place.x, ground.way.data(), count,
                                 &ground.places[0].x, nullptr, nullptr, &places,
                                 static_cast<int>(ground.places.size()));
  result.corners.assign(ground.places.begin(), ground.places.begin() + places);
  result.state = whole ? NavigationPath::State::Complete : NavigationPath::State::Partial;
}

void NavigationGround::onEnable() {
  shown_ = mesh;
  if (shown_) Navigation::add(shown_);
}
void NavigationGround::onDisable() { Navigation::remove(std::exchange(shown_, none)); }

}  // namespace engine
