#pragma once
#include "client/ui/widgets/uimage.h"

namespace client::Vorn::UI {

// An image whose four corners can be moved. It fits simple images, whose meshes have no other
// corners.
class USkewImage : public UImage {
 public:
  engine::Vec3 OffsetLeftButtom() const;
  void OffsetLeftButtom(const engine::Vec3& offset);
  engine::Vec3 OffsetRightButtom() const;
  void OffsetRightButtom(const engine::Vec3& offset);
  engine::Vec3 OffsetLeftTop() const;
  void OffsetLeftTop(const engine::Vec3& offset);
  engine::Vec3 OffsetRightTop() const;
  void OffsetRightTop(const engine::Vec3& offset);
  BOOST_DESCRIBE_CLASS(USkewImage, (UImage), (), (),
                       (offsetLeftButtom, offsetRightButtom, offsetLeftTop, offsetRightTop))

 protected:
  void buildMesh(engine::VertexHelper& mesh) override;

 private:
  engine::Vec3 offsetLeftButtom, offsetRightButtom, offsetLeftTop, offsetRightTop;
};

}  // namespace client::Vorn::UI
