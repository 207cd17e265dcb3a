#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// The player's stored values. Reads and writes touch memory only; changes reach the disk in the
/// background after each frame, in one step, so that a killed process leaves the old state or the
/// new. The file is readable by its owner alone, since it holds the player's secret.
class Preferences {
 public:
  /// True for a value of any type.
  static bool Has(std::string_view key);

  // The fallback also stands in for a value of another type.
  static int32_t GetInt(std::string_view key, int32_t fallback = 0);
  static float GetFloat(std::string_view key, float fallback = 0);
  static std::string GetText(std::string_view key, std::string_view fallback = "");

  static void SetInt(std::string_view key, int32_t value);
  static void SetFloat(std::string_view key, float value);
  static void SetText(std::string_view key, std::string_view value);
  static void Remove(std::string_view key);

  /// Returns once everything is on disk. False if it is not, with the reason on the console.
  static bool Save();

 private:
  friend class Application;

  /// Loads the file at `path`; an empty path keeps the values in memory. Lines that make no sense
  /// are reported, and the file is copied aside before anything overwrites them. One that cannot be
  /// read may be whole: it is left alone, and nothing is saved. The same without its folder.
  static void Start(std::string path);
  /// Writes changes in the background.
  static void FinishFrame();
};

}  // namespace Pellix::inline Platform
