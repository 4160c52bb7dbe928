/*
 * These keys tie skill classes to skill ids: a skill's source file names one of them in a constant
 * table entry, which binds its class to that key. The values are therefore data, not mere order,
 * and changing one moves the class to another key.
 */
#pragma once
#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

// The keys of the skill classes: the first id of each family of skills, whatever its level.
enum class ESkillClassType {
  // Apart from this key and Tower, the values are multiples of 100, so neighbouring families such
  // as 100100 and 100200 lie at least 100 ids apart.
  PassiveSkill = 0,
  Tower = 1,
  PalmedaActiveSkill = 100100,
  PalmedaAISkill = 100200,
  BrovikActiveSkill = 100300,
  UlvessaActiveSkill = 100500,
  UlvessaAISkill = 100600,
  DurmontActiveSkill = 100700,
  VennickActiveSkill = 100900,
  KestrovaActiveSkill = 101100,
  KestrovaAISkill = 101200,
  SabreneActiveSkill = 101300,
  SabrenePassiveSkill = 101400,
  TamsielActiveSkill = 101500,
  CorvainActiveSkill = 101700,
  WelboActiveSkill = 102300,
  FelgarActiveSkill = 102500,
  EagleActiveSkill = 102700,
  EagleAISkill = 102800,
  RadickActiveSkill = 102900,
  DeathExplosionSkill = 900100,
  SuicideExplosionSkill = 900300,
  BigBugAISkill = 910100,
  QuorinAISkill1 = 910200,
  QuorinAISkill2 = 910300,
  QuorinAISkill3 = 910400,
  MayflyTouchAISkill1 = 910500,
  MayflyTouchAISkill2 = 910600,
  // A monster with two skills needs two keys, as each has its own class: burrowing is 910700, the
  // stream 910800.
  GiantArmorWormAISkill1 = 910700,
  GiantArmorWormAISkill2 = 910800,
  ZeltorMechaAISkill = 910900,
  HardBeetleAISkill = 911000,
  TyrantAISkill1 = 911100,
  TyrantAISkill2 = 911200
};
// Reflection knows just the enumerators listed here, so a new one must be added in both places.
BOOST_DESCRIBE_ENUM(ESkillClassType, PassiveSkill, Tower, PalmedaActiveSkill, PalmedaAISkill,
                    BrovikActiveSkill, UlvessaActiveSkill, UlvessaAISkill, DurmontActiveSkill,
                    VennickActiveSkill, KestrovaActiveSkill, KestrovaAISkill, SabreneActiveSkill,
                    SabrenePassiveSkill, TamsielActiveSkill, CorvainActiveSkill, WelboActiveSkill,
                    FelgarActiveSkill, EagleActiveSkill, EagleAISkill, RadickActiveSkill,
                    DeathExplosionSkill, SuicideExplosionSkill, BigBugAISkill, QuorinAISkill1,
                    QuorinAISkill2, QuorinAISkill3, MayflyTouchAISkill1, MayflyTouchAISkill2,
                    GiantArmorWormAISkill1, GiantArmorWormAISkill2, ZeltorMechaAISkill,
                    HardBeetleAISkill, TyrantAISkill1, TyrantAISkill2)

}  // namespace client::Vorn::ShootingGame
