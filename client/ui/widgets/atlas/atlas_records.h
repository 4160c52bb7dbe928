#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/math/math.h"

namespace engine {
class Texture;
}

namespace client {

namespace Vorn::Res {
class AssetReference;
}

namespace DOvezu {

// The size of an atlas's pages, in pixels. The value is the size itself.
enum class DynamicAtlasGroup { Size_256 = 256, Size_512 = 512, Size_1024 = 1024, Size_2048 = 2048 };
BOOST_DESCRIBE_ENUM(DynamicAtlasGroup, Size_256, Size_512, Size_1024, Size_2048)

// Gets a picture that was put into an atlas: the texture to draw from, where the picture lies in it
// in pixels, and the picture's name. A failure has no texture and no name.
using OnCallBackTexRect =
    Delegate<void(const Ref<engine::Texture>& texture, engine::Rect rect, const std::string& name)>;

// A part of an atlas's page, in pixels from its lower left corner.
class IntegerRectangle : public Object {
 public:
  int x = 0, y = 0, width = 0, height = 0;

  int right() const;
  int top() const;
  BOOST_DESCRIBE_CLASS(IntegerRectangle, (Object), (x, y, width, height), (), ())
};

// A texture that has its place in an atlas.
class SaveTextureData : public Object {
 public:
  int texIndex = -1;  // the page on which the texture lies
  int referenceCount = 0;
  engine::Rect rect;
  // The loaded texture, released with its place in the atlas.
  Ref<Vorn::Res::AssetReference> assetReference;
  BOOST_DESCRIBE_CLASS(SaveTextureData, (Object), (texIndex, referenceCount, rect, assetReference),
                       (), ())
};

// A request for a texture's place in an atlas.
class GetTextureData : public Object {
 public:
  std::string name;
  OnCallBackTexRect callback;
  BOOST_DESCRIBE_CLASS(GetTextureData, (Object), (name, callback), (), ())
};

}  // namespace DOvezu
}  // namespace client
