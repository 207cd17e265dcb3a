/*
 * Reads the command line, then runs the application with either a window or, for a server, no
 * display. `ReadArguments` separates a malformed line, which prints the usage, from settings with
 * invalid values, which are collected and reported together. Only when both checks pass is the
 * application created, its scenes registered and the first one loaded.
 */
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/main_scene.h"
#include "content/configs/settings.h"
#include "game/exit_code.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene.h"
#include "platform/system/console.h"
#include "platform/system/memory.h"

namespace {

// The included text must itself be a C++ string literal.
constexpr const char* kUsage =
#include "app/usage.txt"
    ;

std::string GetDefaultDataFolder(bool is_server) {
  const char* data_home = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  // An empty variable counts as unset. Server and client get different folders below the same
  // base, so they do not share data by default.
  const std::string base = data_home && *data_home ? data_home
                           : home && *home         ? std::string(home) + "/.local/share"
                                                   : "/tmp";
  return base + (is_server ? "/vantor-server" : "/vantor");
}

/// False unless `text` is a size such as "1334x750".
bool ReadSize(const char* text, int& width, int& height) {
  char rest = 0;
  // `rest` catches trailing characters: "1334x750a" makes three conversions and is refused,
  // "1334x" only one. The width of 4 bounds each number, so "13340x750" fails at the fifth digit.
  return std::sscanf(text, "%4dx%4d%c", &width, &height, &rest) == 2 && width > 0 && height > 0;
}

/// None for a malformed command line. `refusals` gets a message for each invalid setting.
std::optional<Pellix::ApplicationOptions> ReadArguments(int count, char** arguments,
                                                        std::vector<std::string>& refusals) {
  Pellix::ApplicationOptions options;
  options.Name = "Vantor";
  options.Arguments.assign(arguments, arguments + count);
  bool is_server = false;
  // Skips the program's name. An option that lacks its value, or has a bad size, matches none of
  // the branches for options and ends at the check for a leading dash, so a half-read size is
  // discarded with the options.
  for (int i = 1; i < count; i++) {
    const std::string_view argument = arguments[i];
    if (argument == "--server") {
      is_server = true;
    } else if (argument == "--data" && i + 1 < count) {
      options.DataFolder = arguments[++i];
    } else if (argument == "--screen" && i + 1 < count &&
               ReadSize(arguments[i + 1], options.ScreenWidth, options.ScreenHeight)) {
      i++;
    } else if (argument == "--shipped" && i + 1 < count) {
      options.ShippedFolder = arguments[++i];
    } else if (argument == "--device" && i + 1 < count) {
      options.DeviceModel = arguments[++i];
    } else if (const size_t equals = argument.find('=');
               argument.starts_with('-') || equals == argument.npos) {
      return std::nullopt;
    } else if (const auto refusal = Vantor::Settings::RefuseArgument(argument.substr(0, equals),
                                                                     argument.substr(equals + 1))) {
      refusals.push_back(*refusal);
    }
  }
  // Decided after the loop, so `--server` may stand anywhere on the line. The setting is added
  // here and does not pass through `RefuseArgument`.
  if (is_server) options.Arguments.push_back("IsHeadlessServer=true");
  options.StoresPreferences = !is_server;
  options.HasAudience = !is_server;
  options.ShownOn = is_server ? Pellix::Display::None : Pellix::Display::Window;
  if (options.DataFolder.empty()) options.DataFolder = GetDefaultDataFolder(is_server);
  if (options.ShippedFolder.empty()) {
    // The link names the running program, so the folder beside it is found from any working
    // directory.
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe");
    options.ShippedFolder = (program.parent_path() / "shipped").string();
  }
  return options;
}

}  // namespace

int main(int count, char** arguments) {
  Pellix::Memory::AbortWhenUsedUp();
  std::vector<std::string> refusals;
  std::optional<Pellix::ApplicationOptions> options = ReadArguments(count, arguments, refusals);
  if (!options) {
    // `--help` starts with a dash and so arrives here as a malformed line. Alone it goes to
    // standard output and succeeds; with other arguments it is an error.
    const bool asked = count == 2 && std::string_view(arguments[1]) == "--help";
    (asked ? std::cout : std::cerr) << kUsage;
    return static_cast<int>(asked ? Vantor::ExitCode::Ok : Vantor::ExitCode::BadArguments);
  }
  for (const std::string& refusal : refusals) std::cerr << refusal << ".\n";
  if (!refusals.empty()) return static_cast<int>(Vantor::ExitCode::BadArguments);
  try {
    // Read before `options` is moved into the application.
    const bool is_watched = options->ShownOn == Pellix::Display::Window;
    Pellix::Console::SetTerse(is_watched && !Pellix::Application::IsDebugBuild());
    Pellix::Application application(std::move(*options));
    // Scenes and types must be registered before `Load` asks for one by name. A server skips the
    // splash.
    Vantor::RegisterScenes();
    Pellix::Scene::Load(is_watched ? "Splash" : "MainScene");
    return application.Run();
  } catch (const Pellix::DataFolderError& e) {
    std::cerr << e.what() << "; \"--data FOLDER\" names another folder for logs and caches.\n";
    return static_cast<int>(Vantor::ExitCode::BadArguments);
  } catch (const Pellix::DisplayError& e) {
    std::cerr << e.what() << "; \"--server\" runs without a display.\n";
    return static_cast<int>(Vantor::ExitCode::NoDisplay);
  }
}
