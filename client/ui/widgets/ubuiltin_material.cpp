#include "client/ui/widgets/ubuiltin_material.h"

namespace client::Vorn::UI {

void UBuiltinMaterial::UnLoadBuiltinMaterials() {
  LUA_STATIC(UBuiltinMaterial, UnLoadBuiltinMaterials);
}

}  // namespace client::Vorn::UI
