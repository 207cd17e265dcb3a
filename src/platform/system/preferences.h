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

  // These also return the fallback if the value has another type.
  static int32_t GetInt(std::string_view key, int32_t fallback = 0);
  static float GetFloat(std::string_view key, float fallback = 0);
  static std::string GetText(std::string_view key, std::string_view fallback = "");

  static void SetInt(std::string_view key, int32_t value);
  static void SetFloat(std::string_view key, float value);
  static void SetText(std::string_view key, std::string_view value);
  static void Remove(std::string_view key);

  /// Writes all changes before it returns. False if that fails.
  static bool Save();

 private:
  friend class Application;

  /// Loads the file at `path`; if `path` is empty, values are only kept in memory. Malformed lines
  /// are reported, and the file is copied before anything overwrites it. Nothing is saved if
  /// its folder is missing, or if the file cannot be read, since it may be intact.
  static void Start(std::string path);
  /// Writes changes in the background.
  static void FinishFrame();
};

}  // namespace Pellix::inline Platform
