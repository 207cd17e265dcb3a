#include "shared_support/development_status.h"

#include <gtest/gtest.h>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/game_schema.h"
#include "content/sheet_writer.h"

namespace Portway::SharedUtils {
namespace {

TEST(DevelopmentStatus, DecidesWhatPlayersMayOwn) {
  using Status = Vantor::DevelopmentStatus;
  const struct {
    const char* uid;
    const char* cell;
    Status status;
    bool is_valid;
  } cases[] = {
      {"a", "Active", Status::Active, true},
      {"b", "DISABLED", Status::Disabled, true},
      {"c", "development", Status::Development, false},
      {"d", "Deprecated", Status::Deprecated, false},
      {"e", "", Status::None, false},
  };
  Pellix::SheetSource squads{
      .Name = "Squads", .Columns = {{"Uid"}, {"DevelopmentStatus"}}, .Rows = {}};
  for (const auto& c : cases) squads.Rows.push_back({c.uid, c.cell});
  Pellix::ContentDatabase content(Vantor::GetGameSchema());
  ASSERT_TRUE(content.ApplyPatch(Pellix::WriteSheetFile({{squads}})));

  const Pellix::Column column = Vantor::SquadsColumnId::DevelopmentStatus;
  for (const auto& c : cases) {
    EXPECT_EQ(GetDevelopmentStatus(content, c.uid, column), c.status) << c.uid;
    EXPECT_EQ(HasValidDevelopmentStatus(content, c.uid, column), c.is_valid) << c.uid;
  }
  EXPECT_FALSE(HasValidDevelopmentStatus(content, "missing", column));
}

}  // namespace
}  // namespace Portway::SharedUtils
