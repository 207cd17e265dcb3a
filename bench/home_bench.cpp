// How long the menus between battles keep a player waiting.

#include <algorithm>
#include <chrono>
#include <functional>

#include "assets/background_downloader.h"
#include "compare.h"
#include "game/game_service.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

struct OpeningTimes {
  /// CPU seconds of the slowest screen, from the click until it is visible.
  double Screen = 0;
  double LongestFrame = 0;
};

/// Opens the main screens of the hub for the first time. Nothing is drawn.
OpeningTimes OpenScreens() {
  constexpr std::pair<const char*, const char*> kWays[] = {
      {"campaign", "ui_campaign"},
      {"arena", "ui_pvp_lobby"},
      {"collection", "ui_character_collection"},
      {"tasks", "ui_operations"},
      {"store", "ui_shop"}};
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.Reach("ui_main_menu/campaign");
  // Lets the pools create their UI elements, one in each frame.
  player.Pass(10);

  OpeningTimes times;
  for (const auto& [button, screen] : kWays) {
    player.PressMouse(player.Reach(std::string("ui_main_menu/") + button));
    double total = 0;
    const auto measure = [&](const std::function<void()>& step) {
      const double start = GetThreadSeconds();
      step();
      const double frame = GetThreadSeconds() - start;
      total += frame;
      times.LongestFrame = std::max(times.LongestFrame, frame);
    };
    measure([&] { player.ReleaseMouse(); });
    while (!player.Sees(screen)) measure([&] { player.Step(); });
    times.Screen = std::max(times.Screen, total);
    player.Click("ui_dialog_nav_top/HomeButton");
  }
  return times;
}

/// Seconds from the title until the home takes clicks, with files in the disk cache.
double StartAgain() {
  ScriptedPlayer player({.TakesPictures = false, .IsInRealTime = true});
  player.Reach("ui_main_menu/campaign");
  player.Quit();
  player.Launch();
  player.WaitToSee("ui_title");
  const auto start = std::chrono::steady_clock::now();
  player.Reach("ui_main_menu/campaign");
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// CPU seconds of the downloader's longest frame, in which it lists all content and finds what the
/// player will need next.
double FillDownloadQueue() {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  const double start = GetThreadSeconds();
  GameService::Get().BackgroundDownloader->Run(/*resume=*/false);
  return GetThreadSeconds() - start;
}

}  // namespace
}  // namespace Vantor

namespace Pellix {

void RegisterHomeBenchmarks() {
  LimitLongest("from the splash to a home that takes clicks", 4'000'000, Vantor::StartAgain);
  LimitLongest("a screen of the home from its click", 150'000,
               [] { return Vantor::OpenScreens().Screen; });
  LimitLongest("a frame while such a screen opens", 16'000,
               [] { return Vantor::OpenScreens().LongestFrame; });
  LimitLongest("what background downloads add to a frame", 4'000, Vantor::FillDownloadQueue);
}

}  // namespace Pellix
