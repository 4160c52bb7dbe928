#include "client/battle/armies/formations.h"

namespace client {

const std::vector<PositionNewParam>* FormationNewData::GetPosList(Format level) const {
  switch (level) {
    case Format::Lodest: return &PositionLodest;
    case Format::Lod: return &PositionLod;
    case Format::Normal: return &PositionParams;
    case Format::Simple: return &SimpeFormat;
    default: return nullptr;
  }
}

}  // namespace client
