// Private fields of the classes for skills, buffs and drops that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/shooter/content/shoot_power.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/content/ushoot_skill_drag.h"

// These members have the same name for the rules as in C++. LUA_FIELD takes the rules' name first
// and the C++ member second, so renaming a member changes only the second.
LUA_FIELDS(client::Vorn::ShootingGame::ShootPower, root, transform, dropPos, originPos, scale);
LUA_FIELD(client::Vorn::ShootingGame::ShootPower, _bStartMove, isMoving_);

LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _fogColor, fogColor_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _skillDrag, button_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _skillIndex, slot_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _curSkillData, skill_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _skillDragTouchId, finger_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _bShowSkillPreview, isShown_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _bPutValid, isValid_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _releasePos, place_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _bBulletTime, bulletTime_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _offsetPos, mapPlace_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _offsetAngle, mapAngle_);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _skillObjLoadNum, loading_);
// The third argument leads on into the Preview, so the rules reach the object in it and not the
// Preview itself. The other previews below do the same.
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _skillLineObj, line_,
          &client::Vorn::ShootingGame::ShootSkillReleaseManager::Preview::object);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _aoeSkillObj, area_,
          &client::Vorn::ShootingGame::ShootSkillReleaseManager::Preview::object);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _directSkillObjHead, arrowHead_,
          &client::Vorn::ShootingGame::ShootSkillReleaseManager::Preview::object);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _directSkillObjLine, arrowLine_,
          &client::Vorn::ShootingGame::ShootSkillReleaseManager::Preview::object);
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, _towerBottomGrid, footprint_,
          &client::Vorn::ShootingGame::ShootSkillReleaseManager::Preview::object);
// No third argument here: the rules get this member directly.
LUA_FIELD(client::Vorn::ShootingGame::ShootSkillReleaseManager, gridMeshRenderer, grid_);

// The same list is also described as onLongPress in the class, so both names lead to the same
// listeners.
LUA_FIELD(client::Vorn::ShootingGame::UShootSkillDrag, m_onLongPress, onLongPress);
// Reads -1 until SetSkillData() has been called.
LUA_FIELD(client::Vorn::ShootingGame::UShootSkillDrag, _skillIndex, slot_);
// Holds what FindSkill() found last, which may be none and may lag behind the skill now in the
// slot.
LUA_FIELD(client::Vorn::ShootingGame::UShootSkillDrag, _skillDataObj, skill_);
// Keeps its value after the release, so it tells a running press only together with isPress.
LUA_FIELD(client::Vorn::ShootingGame::UShootSkillDrag, pressStartTime, pressedAt_);
LUA_FIELD(client::Vorn::ShootingGame::UShootSkillDrag, isPress, isPressed_);
// Stays true after a long press has ended, until the next OnPointerDown().
LUA_FIELD(client::Vorn::ShootingGame::UShootSkillDrag, isSendPressMsg, isAnnounced_);
