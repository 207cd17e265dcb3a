#include <gtest/gtest.h>

#include "battle/character_utils.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/host/service.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(Fighters, EachOfTheSampleGameCanShootSomebodyDead) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  float lane = 0;
  for (const Row& row : Service::GetContentDatabase().GetRows(SheetId::Characters)) {
    if (row.GetStringArray(CharactersColumnId::WeaponIds).empty()) continue;
    SCOPED_TRACE(row.GetUid());
    lane += 50;
    Entity& shooter = world.AddFighter(row.GetUid(), 'a', {lane, 0, 0});
    Entity& victim = world.AddFighter("charTollClerk", 'b', {lane, 0, 10});
    EventLog deaths(EventId::CharacterDeathTriggered);
    for (int shot = 0; shot < 30 && !CharacterUtils::IsCharacterDead(victim); shot++) {
      world.Shoot(shooter, victim);
      world.Step(40);
    }
    EXPECT_EQ(deaths.Entities, std::vector{&victim});
  }
  EXPECT_GT(lane, 0);
  EXPECT_EQ(world.GetErrors(), std::vector<std::string>());
}

}  // namespace
}  // namespace Vantor
