#include "presentation/projectiles/projectile_view_loader.h"

#include <gtest/gtest.h>

#include "combat/projectiles/projectile_manager.h"
#include "content/schema/world_sheets.h"
#include "game/game_service.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(ProjectileViewLoader, FinishesLoadingIfAnAttachmentIsListedTwice) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  TestWorld::AddRow("proj_rocket",
                    {{ProjectilesColumnId::ProjectileAttachment,
                      std::vector<std::string>{"fx_rocket_fire", "fx_rocket_fire"}}});
  const ProjectileViewLoader loader;
  bool is_done = false;
  GameService::Get().ProjectileManager->Preload("proj_rocket", [&](bool) { is_done = true; });
  world.Step(5);
  EXPECT_TRUE(is_done);
}

}  // namespace
}  // namespace Vantor
