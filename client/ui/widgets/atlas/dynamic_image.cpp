/*
 * Shows a picture from a shared atlas and builds the mesh for its shape. SetImage picks the atlas
 * and the name and asks for the picture. The answer comes to OnGetImageCallBack, often twice:
 * first with the loaded texture, later with the atlas's page. texName decides which answers still
 * count, and placed_ tells whether RemoveImage has a place to give back. The mesh methods work in
 * shares of the whole picture, which InTexture turns into positions on the page.
 */
#include "client/ui/widgets/atlas/dynamic_image.h"

#include "client/core/text/ustring.h"
#include "client/ui/widgets/atlas/dynamic_atlas.h"
#include "client/ui/widgets/atlas/dynamic_atlas_mgr.h"
#include "client/ui/widgets/atlas/dynamic_update_mgr.h"
#include "engine/base/record.h"

namespace client::DOvezu {

using engine::Rect;
using engine::Texture;
using engine::Vec2;

namespace {

std::string Lower(const std::string& text) { return UString::ToLowerFast(text); }

}  // namespace

// The image's picture

void DynamicImage::wake() {
  LUA_METHOD(wake);
  // A copy takes a place in the atlas of its own, which outlives that of its original.
  if (!atlas_ && !path_.empty()) return SetImage(std::string(path_));
  Ref<Texture> own = m_DefaultSprite ? m_DefaultSprite->texture : none;
  // The image may have been given a picture before its screen first showed.
  bool isWanted = atlas_ && !texName.empty();
  if (!enabled() || !own || isWanted) return;
  SetGroup(atlasGroup);
  texName = Lower(own->name());
  // SetTexture files the place under the texture's name, so both names must be the same for
  // RemoveImage to find it later.
  own->setName(texName);
  action = {this, [this] { SetImage(); }};
  DynamicUpdateMgr::Instance()->AddAction(texName, action);
}

// The first group stays for as long as the image has an atlas; later calls change nothing. group_
// must match the atlas, since positions on the page are divided by it.
void DynamicImage::SetGroup(DynamicAtlasGroup group) {
  LUA_METHOD(SetGroup, group);
  if (atlas_) return;
  action = none;  // a copy begins with the action and name of its original
  texName.clear();
  group_ = group;
  atlas_ = DynamicAtlasMgr::Instance()->GetDynamicAtlas(group);
}

void DynamicImage::SetImage(const std::string& path) {
  LUA_METHOD(SetImage, path);
  SetGroup(atlasGroup);
  if (path.empty() || path == texName) return;
  // The local reference keeps the atlas alive through the call, even if a callback makes the image
  // let go of it.
  Ref<DynamicAtlas> atlas = atlas_;
  if (!atlas->IsUsingTexture(path)) Hide(true);
  // The action was added under the old name, so it must be withdrawn before texName changes.
  if (action) DynamicUpdateMgr::Instance()->RemoveAction(texName, action);
  path_ = path;
  texName = atlas->NameOf(path);
  placed_ = false;
  // The name is set before this call, because a picture that is already in the atlas is answered
  // at once and the answer is compared with texName.
  atlas->GetTeture(Ref(this), path, texName, {this, &DynamicImage::OnGetImageCallBack});
}

// Puts the texture of the default sprite into the atlas. wake sets texName beforehand, and the
// answer is dropped if the names differ.
void DynamicImage::SetImage() {
  LUA_METHOD_N(2, SetImage);
  Ref<DynamicAtlas> atlas = atlas_;
  if (!atlas || !m_DefaultSprite) return;
  atlas->SetTexture(m_DefaultSprite->texture, {this, &DynamicImage::OnGetImageCallBack});
}

// Only a placed picture was counted in the atlas. Since placed_ is cleared along with the removal,
// a second call doesn't take away somebody else's count. Clearing texName makes answers that are
// still on their way go unheard.
void DynamicImage::RemoveImage(bool clearRange) {
  LUA_METHOD(RemoveImage, clearRange);
  Ref<DynamicAtlas> atlas = atlas_;
  if (!atlas || texName.empty()) return;
  if (action) DynamicUpdateMgr::Instance()->RemoveAction(texName, action);
  // Before the picture is in the atlas, the place of that name is somebody else's.
  if (std::exchange(placed_, false)) atlas->RemoveTexture(texName, clearRange);
  texName.clear();
  path_.clear();
  hides_ = false;  // no picture comes any more, so a colour that is set shows again
}

void DynamicImage::OnGetImageCallBack(const Ref<Texture>& texture, Rect rect,
                                      const std::string& name) {
  LUA_METHOD(OnGetImageCallBack, texture, rect, name);
  // A failure comes with an empty name and leaves the image as it is. Another name belongs to a
  // picture that the image no longer wants.
  if (name.empty() || Lower(name) != Lower(texName)) return;
  Hide(false);
  // The outermost pixels are left out, since the neighbours in the atlas would bleed into them.
  auto size = static_cast<float>(group_);
  // In an atlas of 1024, a place of 100 by 50 at (104, 0) gives x 105/1024, y 1/1024, width
  // 98/1024 and height 48/1024.
  setUvRect({(rect.x + 1) / size, (rect.y + 1) / size, (rect.width - 2) / size,
             (rect.height - 2) / size});
  setTexture(texture);
  // A page of the atlas is a RenderTexture.
  placed_ = static_cast<bool>(refCast<engine::RenderTexture>(texture));
}

// A hidden image keeps its opacity as a negative alpha: 0.8 becomes -0.8 and later 0.8 again. The
// sign is removed here and set again by setColor, so hiding twice does no harm.
void DynamicImage::Hide(bool hides) {
  LUA_METHOD(Hide, hides);
  hides_ = hides;
  engine::Color now = color();
  now.a = std::abs(now.a);
  setColor(now);
}

// A colour that is set while the image is hidden is kept but doesn't reveal it.
void DynamicImage::setColor(const engine::Color& color) {
  LUA_METHOD(setColor, color);
  RawImage::setColor({color.r, color.g, color.b, hides_ ? -std::abs(color.a) : color.a});
}

// The action must go, since it would use the image after its end. The manager is only asked for if
// it still lives, so none is created during shutdown.
void DynamicImage::onDestroy() {
  LUA_METHOD(onDestroy);
  auto updates = DynamicUpdateMgr::InstanceIfAlive();
  if (atlas_ && action && updates) updates->RemoveAction(texName, action);
  atlas_ = none;
}

// The shape of the image

DynamicImage::Type DynamicImage::type() const { LUA_GET(type, m_Type); }
void DynamicImage::type(Type type) {
  LUA_SET(type, type);
  change(m_Type, type);
}

float DynamicImage::fillAmount() const { LUA_GET(fillAmount, m_FillAmount); }
void DynamicImage::fillAmount(float amount) {
  LUA_SET(fillAmount, amount);
  // Kept between 0 and 1, so that BuildFilled never draws beyond the rectangle.
  change(m_FillAmount, engine::clamp01(amount));
}

DynamicImage::FillMethod DynamicImage::fillMethod() const { LUA_GET(fillMethod, m_FillMethod); }
void DynamicImage::fillMethod(FillMethod method) {
  LUA_SET(fillMethod, method);
  // A new method resets the origin, so set the method first and the origin afterwards. Setting the
  // same method again keeps the origin.
  if (method == m_FillMethod) return;
  change(m_FillMethod, method);
  m_FillOrigin = 0;
}

int DynamicImage::fillOrigin() const { LUA_GET(fillOrigin, m_FillOrigin); }
void DynamicImage::fillOrigin(int origin) {
  LUA_SET(fillOrigin, origin);
  change(m_FillOrigin, origin);
}

Ref<engine::Sprite> DynamicImage::defaultSprite() const { LUA_GET(defaultSprite, m_DefaultSprite); }
void DynamicImage::defaultSprite(const Ref<engine::Sprite>& sprite) {
  LUA_SET(defaultSprite, sprite);
  change(m_DefaultSprite, sprite);
}

bool DynamicImage::hasBorder() const {
  LUA_GET(hasBorder);
  return m_DefaultSprite && !(m_DefaultSprite->border == engine::Vec4());
}

// Tiled logs an error and draws nothing. Sliced without a border is drawn as a plain picture,
// which also spares BuildSliced a missing default sprite.
void DynamicImage::buildMesh(engine::VertexHelper& mesh) {
  LUA_METHOD(buildMesh, mesh);
  if (m_Type == Type::Tiled)
    return engine::Log::error("Type.Tiled类型自己实现 (a picture from the atlas can't be tiled)");
  if (m_Type == Type::Filled) return BuildFilled(mesh);
  if (m_Type == Type::Sliced && hasBorder()) return BuildSliced(mesh);
  RawImage::buildMesh(mesh);
}

Vec2 DynamicImage::InTexture(const Vec2& uv) const {
  LUA_METHOD(InTexture, uv);
  Rect part = uvRect();
  return {part.x + uv.x * part.width, part.y + uv.y * part.height};
}

// Needs a default sprite, which buildMesh checks through hasBorder. Corners keep their size while
// the middle stretches.
void DynamicImage::BuildSliced(engine::VertexHelper& mesh) const {
  LUA_METHOD(BuildSliced, mesh);
  const engine::Sprite& sprite = *m_DefaultSprite;
  const Rect rect = pixelRect(), outer = sprite.outerUv(), inner = sprite.innerUv();
  const Vec2 given = place().rect().size();
  // The places between the columns or rows of the picture. Its border shrinks where it has no room.
  auto stops = [](float from, float size, float given, float near, float far, float cutNear,
                  float cutFar) {
    // With a size of 40 and borders of 30 and 30, the scale falls from 1 to 40/60. Both borders
    // become 20, and the middle has no width left. A given size of 0 would divide by zero, so it
    // counts as unscaled.
    float scale = given == 0 ? 1 : size / given;
    float both = (near + far) * scale;
    if (both != 0 && both > size) scale *= size / both;
    return std::array{from + cutNear, from + near * scale, from + size - far * scale,
                      from + size - cutFar};
  };
  const engine::Vec4 &border = sprite.border, &cut = sprite.padding;
  const auto x = stops(rect.x, rect.width, given.x, border.x, border.z, cut.x, cut.z);
  const auto y = stops(rect.y, rect.height, given.y, border.y, border.w, cut.y, cut.w);
  // Four points on the diagonal are enough: a column takes its x from one and a row its y from
  // another.
  const Vec2 uv[] = {InTexture({outer.x, outer.y}), InTexture({inner.x, inner.y}),
                     InTexture({inner.right(), inner.top()}),
                     InTexture({outer.right(), outer.top()})};
  for (int column = 0; column < 3; ++column) {
    for (int row = 0; row < 3; ++row) {
      if (!m_FillCenter && column == 1 && row == 1) continue;
      mesh.addQuad({x[column], y[row]}, {x[column + 1], y[row + 1]}, toColor32(color()),
                   {uv[column].x, uv[row].y}, {uv[column + 1].x, uv[row + 1].y});
    }
  }
}

// The rectangle and the picture are cut by the same share, so the picture is cropped and not
// squeezed. Methods other than Horizontal are cut vertically, and origins other than 1 start at
// the near end.
void DynamicImage::BuildFilled(engine::VertexHelper& mesh) const {
  LUA_METHOD(BuildFilled, mesh);
  if (m_FillAmount < 0.001f) return;
  Rect rect = pixelRect(), uv = m_DefaultSprite ? m_DefaultSprite->outerUv() : Rect{0, 0, 1, 1};
  const bool fromFarEnd = m_FillOrigin == 1;
  auto cut = [&](float& from, float& size) {
    // The start moves before the size shrinks. With a width of 200, an amount of 0.25 and the far
    // end, it moves by 150 and 50 remain.
    if (fromFarEnd) from += size * (1 - m_FillAmount);
    size *= m_FillAmount;
  };
  if (m_FillMethod == FillMethod::Horizontal) {
    cut(rect.x, rect.width);
    cut(uv.x, uv.width);
  } else {
    cut(rect.y, rect.height);
    cut(uv.y, uv.height);
  }
  mesh.addQuad({rect.x, rect.y}, {rect.right(), rect.top()}, toColor32(color()),
               InTexture({uv.x, uv.y}), InTexture({uv.right(), uv.top()}));
}

REGISTER_TYPE(DynamicImage);
LUA_EXPOSE(DynamicImage::OriginHorizontal);
LUA_EXPOSE(DynamicImage::OriginVertical);

}  // namespace client::DOvezu
