/*
 * Makes the nested enum and structs known to Lua, each by its own entry, and defines the
 * constructor, which only runs the Lua constructor macro.
 */
#include "client/assets/analysize_define.h"

namespace client {

AnalysizeDefine::AnalysizeDefine() { LUA_CONSTRUCTOR(AnalysizeDefine); }

LUA_EXPOSE(AnalysizeDefine::ShowType);
LUA_EXPOSE(AnalysizeDefine::MeshDetail);
LUA_EXPOSE(AnalysizeDefine::MeshInfo);
LUA_EXPOSE(AnalysizeDefine::TextureInfo);
LUA_EXPOSE(AnalysizeDefine::ResData);
LUA_EXPOSE(AnalysizeDefine::ResStruct);
LUA_EXPOSE(AnalysizeDefine::ModelInfos);
LUA_EXPOSE(AnalysizeDefine::QualityModelAssetInfos);
LUA_EXPOSE(AnalysizeDefine::LodAssetInfos);

}  // namespace client
