/*
 * Manages a fixed set of slices, each of which holds one object's shadow in a common atlas.
 * Registering fills a slice whose ID is 0, and removing sets it back to 0. In each frame
 * SetupRenderingData computes the slices' matrices, culls them, lays out the atlas again if
 * something changed, and collects matrices and texture parts for drawing. SetupAtlasProperty has
 * to come before that, because layout and texture parts depend on AtlasResolution.
 */
#include "client/render/shadows/per_object_shadow_impl.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/device/device.h"
#include "engine/frame/loop.h"

namespace client {

using engine::Box;
using engine::Mat4;
using engine::Mesh;
using engine::Quat;
using engine::Renderer;
using engine::Vec3;

namespace {

constexpr float thinnest = 0.001f;  // objects aren't flatter: a projection divides by their size

constexpr Box frustumCube{{0, 0, 0.5f}, {0.5f, 0.5f, 0.5f}};

// The box around a renderer. That of a skinned mesh is too large by the scale of its bones.
Box BoxOf(const Renderer& renderer) {
  Box box = renderer.worldBox();
  auto* skinned = dynamic_cast<const engine::SkinnedRenderer*>(&renderer);
  if (!skinned || !skinned->enabled() || !skinned->rootBone) return box;
  Vec3 scale = skinned->rootBone->lossyScale();
  float smallest = std::min({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
  // The smallest scale is used for all axes, so the box rather stays too large than cuts the
  // object. With a scale of 2, 2, 4, extents of 6 become 3. A scale of 0 leaves the box as it is.
  if (smallest > 0) box.extents = box.extents / smallest;
  return box;
}

Mat4 ShadowProjection(const Vec3& extents) {
  // A flat object with a depth of 0 still gets a range of 0.002.
  Vec3 e = engine::highest(extents, Vec3::one * thinnest);
  Mat4 result = engine::orthographic(-e.x, e.x, -e.y, e.y, 0, 2 * e.z);
  // Turns the sign of z, because the view looks along +z.
  for (int row = 0; row < 4; ++row) result.at(row, 2) *= -1;
  return result;
}

// Changes a matrix that leads to the screen's -1..1, so that it leads to a part of a texture.
Mat4 ToTexture(Mat4 matrix, const engine::Vec4& part) {
  for (int column = 0; column < 4; ++column) {
    // The offset is multiplied by the bottom row, so that it still holds after the division by w.
    // For a part that starts at 0.5 and is 0.25 wide, -1 leads to 0.5 and 1 leads to 0.75.
    float one = matrix.at(3, column);
    matrix.at(0, column) = (matrix.at(0, column) + one) / 2 * part.z + part.x * one;
    matrix.at(1, column) = (matrix.at(1, column) + one) / 2 * part.w + part.y * one;
  }
  return matrix;
}

}  // namespace

PerObjectShadowImpl::PerObjectShadowImpl(const PerObjectShadowSettings& settings)
    : Settings(settings) {
  // An atlas of 2048 with slices of 512 has 4 in a row, and so 16 slices. Without the lower limit,
  // a negative quotient would turn into a positive count when squared.
  int inRow = std::max(engine::divide(settings.atlasResolution, settings.sliceResolution), 0);
  for (int i = 0; i < inRow * inRow; ++i) SliceDataList.push_back(New<SliceData>());
}

// The box around the first renderer, and around all others that show.
Box PerObjectShadowImpl::GetObjectBoundsInWorldSpace(const std::vector<Ref<Renderer>>& renderers) {
  LUA_STATIC(PerObjectShadowImpl, GetObjectBoundsInWorldSpace, renderers);
  std::optional<Box> box;
  for (const Ref<Renderer>& renderer : renderers) {
    if (!renderer) continue;
    // The first renderer counts even if it doesn't show, so that the box has a place to start
    // from. Without any renderer the answer is an empty box.
    if (!box) {
      box = BoxOf(*renderer);
    } else if (renderer->visible()) {
      box->grow(BoxOf(*renderer));
    }
  }
  return box.value_or(Box{});
}

// Turns the world to how the light sees it. Unlike a camera, this view looks along +z.
Mat4 PerObjectShadowImpl::GetWorldToShadowViewMatrix(const Quat& light, Vec3 center) {
  LUA_STATIC(PerObjectShadowImpl, GetWorldToShadowViewMatrix, light, center);
  Quat back = engine::inverse(light);
  return engine::moveTurnScale(back * -center, back, Vec3::one);
}

// Find(0) answers a free slice, as 0 is never given out as an id.
Ref<SliceData> PerObjectShadowImpl::Find(int id) const {
  LUA_METHOD(Find, id);
  auto hasId = [id](const Ref<SliceData>& slice) { return slice->ID == id; };
  auto found = std::ranges::find_if(SliceDataList, hasId);
  return found == SliceDataList.end() ? none : *found;
}

void PerObjectShadowImpl::RegisterSliceData(const std::vector<Ref<Renderer>>& renderers, int& id,
                                            int scale) {
  LUA_METHOD(RegisterSliceData, renderers, id, scale);
  // Shared by all atlases, so that ids stay unique when TakeOver moves slices from one atlas to
  // another.
  static int lastId = 0;
  Ref<SliceData> slice = Find(0);
  // With no slice free, `id` is left alone, which is how the caller can tell.
  if (!slice) return;
  id = slice->ID = ++lastId;
  slice->renderers = renderers;
  slice->spriteScale = std::max(scale, 1);
  hadNewRegister_ = true;
}

void PerObjectShadowImpl::RemoveSliceData(int id) {
  LUA_METHOD(RemoveSliceData, id);
  Ref<SliceData> slice = Find(id);
  if (!slice) return;
  slice->ID = 0;
  slice->renderers.clear();
  hadNewRegister_ = true;
}

void PerObjectShadowImpl::Clear() {
  LUA_METHOD(Clear);
  for (const Ref<SliceData>& slice : SliceDataList) {
    slice->ID = 0;
    slice->renderers.clear();
  }
}

void PerObjectShadowImpl::TakeOver(const Ref<PerObjectShadowImpl>& other) {
  LUA_METHOD(TakeOver, other);
  for (const Ref<SliceData>& slice : other->SliceDataList) {
    Ref<SliceData> free = Find(0);
    // When this atlas is full, the remaining objects stay with the other one. Those that move keep
    // their ids, so callers can still remove them.
    if (!free || slice->ID == 0) continue;
    free->ID = std::exchange(slice->ID, 0);
    free->renderers = std::exchange(slice->renderers, {});
    free->spriteScale = slice->spriteScale;
  }
  hadNewRegister_ = true;
}

void PerObjectShadowImpl::SetupAtlasProperty() {
  LUA_METHOD(SetupAtlasProperty);
  AtlasResolution = {Settings.atlasResolution, Settings.atlasResolution};
}

bool PerObjectShadowImpl::ShouldEvenRender() const {
  LUA_METHOD(ShouldEvenRender);
  return AtlasResolution != engine::Vec2i{};
}

engine::Vec2 PerObjectShadowImpl::TexelSize() const {
  LUA_METHOD(TexelSize);
  return {engine::divide(1.f, AtlasResolution.x), engine::divide(1.f, AtlasResolution.y)};
}

int PerObjectShadowImpl::ValidSliceCount() const {
  LUA_METHOD(ValidSliceCount);
  auto shows = [](const Ref<SliceData>& slice) { return slice->ShouldRender(); };
  return static_cast<int>(std::ranges::count_if(SliceDataList, shows));
}

void PerObjectShadowImpl::SetupRenderingData(const Ref<engine::FrameData>& frame) {
  LUA_METHOD(SetupRenderingData, frame);
  Mesh::KeepBounds fast;
  Quat light = Settings.LightRotation(mainlightDirection);
  engine::Frustum seen = engine::frustum(frame->projection * frame->view);
  for (const Ref<SliceData>& slice : SliceDataList) {
    if (slice->ID == 0) continue;
    // Culling uses the frustum matrix that is computed here, so this has to come first. Objects
    // and light may move, hence the matrices are made anew in every frame.
    UpdateSliceData_BeforeCulling(slice, light);
    bool hidden = Settings.frustumCulling &&
                  !overlaps(seen, transformed(slice->frustumLocalToWorldMatrix, frustumCube));
    // Only a change between hidden and seen asks for a new layout. An object that merely moves
    // keeps its place in the atlas.
    if (std::exchange(slice->disabled, hidden) != hidden) hadNewRegister_ = true;
  }
  // The layout comes before the next step, which reads ValidList and the places set by it.
  if (std::exchange(hadNewRegister_, false)) Update_AllSliceOffset();
  UpdateSliceData_PrepareResolveData();
}

void PerObjectShadowImpl::UpdateSliceData_BeforeCulling(const Ref<SliceData>& slice,
                                                        const Quat& light) const {
  LUA_METHOD(UpdateSliceData_BeforeCulling, slice, light);
  Box box = GetObjectBoundsInWorldSpace(slice->renderers);
  // `view` refers to the slice's own matrix, so the shift further down changes what is stored.
  Mat4& view = slice->shadowViewMatrix = GetWorldToShadowViewMatrix(light, box.center);
  Vec3 extents = transformed(view, box).extents;
  Vec3 nearest = box.center - light * Vec3::forward * extents.z;
  // With a depth extent of 2, z runs from -2 to 2 around the centre before this, and from 0 to 4
  // after it, which is the range of the projection.
  view.at(2, 3) += extents.z;  // the view starts at the object's near side
  slice->shadowProjMatrix = ShadowProjection(extents + Vec3{Settings.padding, Settings.padding, 0});
  // The volume that receives the shadow reaches beyond the object by frustumExtend: a depth extent
  // of 2 and an extension of 5 make it 9 long, starting at the near side.
  Vec3 size = extents * 2 + Vec3::forward * Settings.frustumExtend;
  slice->frustumLocalToWorldMatrix = engine::moveTurnScale(nearest, light, size);
}

void PerObjectShadowImpl::Update_AllSliceOffset() {
  LUA_METHOD(Update_AllSliceOffset);
  ValidList.clear();
  for (const Ref<SliceData>& slice : SliceDataList) {
    if (slice->ShouldRender()) ValidList.push_back(slice);
  }
  // Large slices are placed first, while there is still unbroken room. The stable order keeps
  // slices of equal scale from changing places without need.
  std::ranges::stable_sort(ValidList, std::greater(),
                           [](const Ref<SliceData>& slice) { return slice->spriteScale; });
  // The padding is a share of the atlas here: 0.01 of 1024 gives 10.24, rounded up to 11 texels.
  int gap = engine::toInt(std::ceil(Settings.padding * AtlasResolution.x));
  packing_.Start(AtlasResolution);
  auto slice = ValidList.begin();
  for (; slice != ValidList.end(); ++slice) {
    int size = Settings.sliceResolution * (*slice)->spriteScale;
    std::optional<engine::Vec2i> offset = packing_.Place(size);
    // The first slice that finds no room ends the layout. It and all that follow are taken off
    // ValidList, even if a smaller one would fit.
    if (!offset) break;
    // The full size is reserved but less is drawn, which leaves a gap to the neighbours: 512 with
    // a gap of 11 draws 501 texels.
    int drawn = std::max(size - gap, 1);
    (*slice)->place = {offset->x, offset->y, drawn, drawn};
  }
  ValidList.erase(slice, ValidList.end());
}

void PerObjectShadowImpl::UpdateSliceData_PrepareResolveData() {
  LUA_METHOD(UpdateSliceData_PrepareResolveData);
  worldToAtlasUV_.clear();
  frustums_.clear();
  sliceUVs_.clear();
  engine::Vec2 texel = TexelSize();
  for (const Ref<SliceData>& slice : ValidList) {
    // ValidList may be older than this frame, as Clear empties slices without asking for a new
    // layout.
    if (!slice->ShouldRender()) continue;
    const engine::RectInt& place = slice->place;
    engine::Vec4 part{place.x * texel.x, place.y * texel.y, place.width * texel.x,
                      place.height * texel.y};
    Mat4 projection = engine::deviceProjection(slice->shadowProjMatrix, true);
    // The three lists are filled together, so that the same index means the same slice in each.
    worldToAtlasUV_.push_back(ToTexture(projection * slice->shadowViewMatrix, part));
    frustums_.push_back(slice->frustumLocalToWorldMatrix);
    sliceUVs_.push_back(part);
  }
}

// Made at the first call and shared afterwards. It spans -0.5 to 0.5 in x and y but 0 to 1 in z,
// like frustumCube, so that frustumLocalToWorldMatrix puts its near face at the object's near
// side.
Ref<Mesh> PerObjectShadowImpl::FrustumCube() {
  LUA_STATIC_GET(PerObjectShadowImpl, FrustumCube);
  static auto& cube = engine::Loop::untilEnd<Ref<Mesh>>();
  if (cube) return cube;
  cube = New<Mesh>();
  cube->setName("Frustum Cube");
  const Vec3 corners[] = {{-0.5f, 0.5f, 1}, {-0.5f, 0.5f, 0}, {-0.5f, -0.5f, 0}, {-0.5f, -0.5f, 1},
                          {0.5f, 0.5f, 1},  {0.5f, 0.5f, 0},  {0.5f, -0.5f, 0},  {0.5f, -0.5f, 1}};
  struct Face {
    int corners[4];
    bool clockwise;  // order of the corners, seen from outside
  };
  const Face faces[] = {{{0, 1, 2, 3}, true},  {{4, 5, 6, 7}, false}, {{0, 4, 5, 1}, true},
                        {{3, 7, 6, 2}, false}, {{1, 5, 6, 2}, true},  {{0, 4, 7, 3}, false}};
  for (const Face& face : faces) {
    // Each face has four vertices of its own, 24 in all, and its indices count from the first of
    // them.
    int first = static_cast<int>(cube->vertices.size());
    for (int corner : face.corners) cube->vertices.push_back(corners[corner]);
    // Swapping two corners of each triangle on the other faces makes all of them wind clockwise
    // from outside. The second face starts at 4 and gives 4, 6, 5 and 4, 7, 6.
    for (int next : face.clockwise ? std::array{0, 1, 2, 0, 2, 3} : std::array{0, 2, 1, 0, 3, 2}) {
      cube->triangles.push_back(first + next);
    }
  }
  return cube;
}

}  // namespace client
