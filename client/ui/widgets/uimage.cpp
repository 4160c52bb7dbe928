/*
 * Shows a sprite looked up by name in an atlas that is either handed over or loaded by path. A new
 * name leads to a lookup at once, or, while an atlas loads, when it arrives. A sprite set directly
 * during the load wins over the looked-up one, and a native size asked for meanwhile is applied at
 * the end. The image destroys the sprites it took from an atlas, but not those that others set.
 */
#include "client/ui/widgets/uimage.h"

#include "client/core/lua/lua_state.h"
#include "client/ui/widgets/inative_size.h"
#include "client/ui/widgets/ubuiltin_material.h"
#include "engine/base/log.h"
#include "engine/base/record.h"

namespace client::Vorn::UI {

using engine::Sprite;
using engine::SpriteAtlas;

std::string UImage::spriteName() const { LUA_GET(spriteName, m_SpriteName); }

void UImage::spriteName(const std::string& name) {
  LUA_SET(spriteName, name);
  if (m_SpriteName == name) return;
  m_SpriteName = name;
  given_.reset();
  // While an atlas loads, the sprite comes with it, and the one before stays.
  if (!loads_) RefreshSprite();
}

Ref<SpriteAtlas> UImage::spriteAtlas() const { LUA_GET(spriteAtlas, m_SpriteAtlas); }

void UImage::spriteAtlas(const Ref<SpriteAtlas>& atlas) {
  LUA_SET(spriteAtlas, atlas);
  atlasPath_.clear();
  atlas_.Cancel();  // an atlas that still loads would replace the new one
  loads_ = wantsNativeSize_ = false;
  given_.reset();
  TakeAtlas(atlas);
}

void UImage::TakeAtlas(const Ref<SpriteAtlas>& atlas) {
  LUA_METHOD(TakeAtlas, atlas);
  if (m_SpriteAtlas == atlas) return;
  m_SpriteAtlas = atlas;
  markMaterial();
}

void UImage::SetAtlas(const std::string& path) {
  LUA_METHOD(SetAtlas, path);
  atlasPath_ = path;
  hasAsked_ = loads_ = true;
  given_.reset();
  atlas_.LoadUnpaced(path, this, [this](const Ref<engine::Entity>& asset) {
    TakeAtlas(refCast<SpriteAtlas>(asset));
    // Forgetting the last name forces a lookup in the new atlas even when the name is the same.
    lastSpriteName_.clear();
    RefreshSprite();
    if (given_) Image::setSprite(*given_);
    loads_ = !asset;  // a missing atlas may still be downloaded
    // The call sets the wish to loads_ again, so it ends once the atlas is there and lasts while
    // it is missing.
    if (wantsNativeSize_) setNativeSize();
    return true;
  });
}

void UImage::RefreshSprite() {
  LUA_METHOD(RefreshSprite);
  if (lastSpriteName_ == m_SpriteName) return;
  DropSprite();
  Ref<Sprite> own = GetAtlasSprite(m_SpriteAtlas, m_SpriteName);
  lack_.clear();
  if (!own && m_SpriteAtlas && !m_SpriteName.empty()) {
    // Taken now, since the Lua call that named the sprite is over by the time buildMesh tells of
    // the lack.
    const std::string road = LuaState::Traceback();
    lack_ = "The atlas " + m_SpriteAtlas->name() + " has no sprite " + m_SpriteName +
            (road.empty() ? "" : "\n" + road);
  }
  own_ = own;
  // Goes to the base class, because the image's own setSprite would record this as a given sprite
  // while the atlas loads.
  Image::setSprite(own);
  lastSpriteName_ = m_SpriteName;
}

Ref<Sprite> UImage::GetAtlasSprite(const Ref<SpriteAtlas>& atlas, const std::string& name) {
  LUA_METHOD(GetAtlasSprite, atlas, name);
  return atlas && !name.empty() ? atlas->find(name) : none;
}

void UImage::DropSprite() {
  LUA_METHOD(DropSprite);
  Ref<Sprite> own = own_;
  // Destroys the sprite only while it is the one on show, and takes it off the image first, so
  // that the image never holds a destroyed sprite.
  if (!own || sprite() != own) return;
  Image::setSprite(none);
  engine::destroyNow(own);
}

void UImage::setSprite(const Ref<Sprite>& sprite) {
  LUA_METHOD(setSprite, sprite);
  if (loads_) given_ = sprite;
  Image::setSprite(sprite);
}

void UImage::SetGray(bool gray) {
  LUA_METHOD(SetGray, gray);
  gray_.Set(gray);
  // The grey is written into the vertices by buildMesh, so the mesh has to be built again.
  markVertices();
}

void UImage::setColor(const engine::Color& color) {
  LUA_METHOD(setColor, color);
  origin = color;
  Image::setColor(color);
}

Ref<engine::Material> UImage::material() const {
  LUA_GET(material);
  if (Ref<engine::Material> own = Image::material()) return own;
  const Ref<Sprite>& shown = shownSprite();
  return shown && shown->alphaTexture ? UBuiltinMaterial::defaultBuiltinETC1GraphicMaterial()
                                      : UBuiltinMaterial::defaultBuiltinGraphicMaterial();
}

void UImage::setNativeSize() {
  LUA_METHOD(setNativeSize);
  wantsNativeSize_ = loads_;
  // The size may be wanted before the image wakes, when no sprite has been looked up yet.
  FindFirstSprite();
  Image::setNativeSize();
  const Ref<Sprite>& shown = shownSprite();
  float scale = pixelsPerUnit();
  // A scale of 0 would divide by zero below. A sprite of 200 by 100 at scale 2 gives the effects
  // 100 by 50.
  if (!shown || scale == 0) return;
  engine::Vec2 size = shown->size() / scale;
  for (const auto& effect : object()->all<INativeSize>()) effect->SetNativeSize(size.x, size.y);
}

void UImage::buildMesh(engine::VertexHelper& mesh) {
  LUA_METHOD(buildMesh, mesh);
  if (!shownSprite()) {
    // Emptying the text as it is told keeps later drawings from telling it again. While an atlas
    // loads it is held back, as the sprite may still come.
    if (!loads_ && !lack_.empty()) engine::Log::errorOnce(std::exchange(lack_, ""));
    return;
  }
  Image::buildMesh(mesh);
  gray_.Write(mesh);
}

void UImage::wake() {
  LUA_METHOD(wake);
  FindFirstSprite();
  if (!atlasPath_.empty() && !hasAsked_) SetAtlas(std::string(atlasPath_));
}

// Looks up the first sprite, when the image wakes or its size is wanted before.
void UImage::FindFirstSprite() {
  LUA_METHOD(FindFirstSprite);
  if (loads_) return;
  Ref<Sprite> given = sprite();
  // A sprite that already bears the right name is kept unless it comes from this atlas's texture
  // and isn't the image's own.
  if (!given || given->name() != m_SpriteName) return RefreshSprite();
  lastSpriteName_ = m_SpriteName;
  if (own_ == given || !m_SpriteAtlas || given->texture != m_SpriteAtlas->texture) return;
  // A copy takes a sprite of its own, since its original destroys the shared one.
  if (Ref<Sprite> own = m_SpriteAtlas->find(m_SpriteName)) {
    Image::setSprite(own);
    own_ = own;
  }
}

void UImage::onDestroy() {
  LUA_METHOD(onDestroy);
  DropSprite();
  atlas_.Release();
}

REGISTER_TYPE(UImage);

}  // namespace client::Vorn::UI
