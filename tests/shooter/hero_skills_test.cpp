#include "tests/shooter/stage_test.h"

namespace client::Vorn::ShootingGame {
namespace {

TEST_F(StageTest, Heroes) {
  std::ofstream out("/tmp/story.txt");
  for (int id : {102901, 101101, 100901, 102501, 102301, 100101, 101701, 101301, 102701, 100701, 100501, 100301, 101501}) {
    out << "\n== " << id << Story("{ { 0, 4 }, { 2, 5 } }", "SkillStage.Use(" + std::to_string(id) + ")", 9);
  }
  for (int id : {105201, 104501, 104601, 104801}) {
  int skill = id == 105201 ? 102901 : id == 104501 ? 100301 : id == 104601 ? 100501 : 101501;
    out << "\n== " << id << Story("{ { 0, 4 }, { 2, 5 } }", "SkillStage.Give(SkillStage.hero, " + std::to_string(id) + ") Client.TaskManager.CreateTask(function() Game.Frames(2) SkillStage.Use(" + std::to_string(skill) + ") end)", 9);
  }
  for (int id : {900101, 900301, 910101, 910201, 910301, 910401, 910501, 910601, 910701, 910801, 910901, 911001, 911101, 911201}) {
    out << "\n== " << id << Story("{ { 0, 6 }, { 3, 8 } }, true", "SkillStage.Decide(SkillStage.enemies[1], " + std::to_string(id) + ", SkillStage.hero)", 20);
  }
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
