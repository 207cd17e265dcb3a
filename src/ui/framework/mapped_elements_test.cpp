/*
 * Checks how repeated and missing names are treated, and that sub screens keep their order after a
 * removal.
 */
#include "ui/framework/mapped_elements.h"

#include <gtest/gtest.h>

#include "testing/test_framework.h"
#include "ui/framework/degenerate_elements.h"

namespace Pellix {
namespace {

TEST(MappedElements, IgnoreASecondElementWithTheSameName) {
  const TestFramework framework;
  MappedElements screen;
  MappedElements items[3];
  DegenerateElement<> buttons[2];
  screen.AddSubScreen("b", &items[0]);
  screen.AddSubScreen("gone", &items[1]);
  screen.AddSubScreen("a", &items[2]);
  screen.RemoveSubScreen("gone");
  // The second removal finds nothing and must stay silent, as the empty error list below confirms.
  screen.RemoveSubScreen("gone");
  screen.AddScriptableElement("play", &buttons[0]);
  EXPECT_TRUE(framework.GetErrors().empty());

  screen.AddSubScreen("a", &items[1]);
  screen.AddScriptableElement("play", &buttons[1]);
  // "b" still comes before "a", so the order is that of adding, not of the names.
  EXPECT_EQ(screen.GetSubScreensList(), (std::vector<Ref<MappedElements>>{&items[0], &items[2]}));
  EXPECT_EQ(screen.GetSubScreen("a").Get(), &items[2]);
  EXPECT_EQ(screen.GetScriptableElement("play").Get(), &buttons[0]);
  screen.RemoveScriptableElement("play");
  EXPECT_FALSE(screen.GetScriptableElement("play"));
  EXPECT_FALSE(screen.GetSubScreen("gone"));
  // Two errors come from the repeated names and two from the failed lookups.
  EXPECT_EQ(framework.GetErrors().size(), 4U);
}

}  // namespace
}  // namespace Pellix
