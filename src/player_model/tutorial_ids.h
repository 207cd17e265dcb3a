/*
 * Gives code constants for the ids of scripted tutorials, and lists them in sequence. The ids are
 * plain C strings, so compare their text, for example as `std::string_view`; `==` between two
 * pointers compares addresses.
 */
#pragma once

namespace Vantor {

/// Ids of tutorials that code refers to.
struct TutorialIds {
  static constexpr const char* MISSION_1 = "Script_tutorial_fue_mission_1";
  static constexpr const char* MISSION_2 = "Script_tutorial_fue_mission_2";
  // The four store 3 steps, c0 to c3, follow one another in `ORDERED_TUTORIAL_IDS`.
  static constexpr const char* STORE3_TUTORIAL_TRANSITION =
      "Script_tutorial_fue_store3_v3_c0_transition";
  static constexpr const char* STORE3_TUTORIAL_INTRO = "Script_tutorial_fue_store3_v3_c1_intro";
  // The number in the constant is one lower than that in the id: `STORE3_TUTORIAL_CHAR1` is step
  // c2, `STORE3_TUTORIAL_CHAR2` step c3.
  static constexpr const char* STORE3_TUTORIAL_CHAR1 = "Script_tutorial_fue_store3_v3_c2_char";
  static constexpr const char* STORE3_TUTORIAL_CHAR2 = "Script_tutorial_fue_store3_v3_c3_char";
  // The "v2" belongs to this id; the separate tutorial `ARENA2_TUTORIAL` has "arena2" in its id.
  static constexpr const char* ARENA_TUTORIAL = "Script_tutorial_fue_arena_v2";
  static constexpr const char* STORE4_TUTORIAL_INTRO = "Script_tutorial_fue_store4_v3_c1_intro";
  // The collection steps count from c0, so the constant without a number is the first of three.
  static constexpr const char* COLLECTION_TUTORIAL = "Script_tutorial_fue_collection_c0_start";
  static constexpr const char* COLLECTION_TUTORIAL2 = "Script_tutorial_fue_collection_c1_open";
  static constexpr const char* COLLECTION_TUTORIAL3 = "Script_tutorial_fue_collection_c2_rank";
  static constexpr const char* FREE_CRATE_TUTORIAL = "Script_tutorial_fue_free_crate_c0_start";
  static constexpr const char* ARENA2_TUTORIAL = "Script_tutorial_fue_arena2";
  static constexpr const char* ALLIANCES_TUTORIAL = "Script_tuorial_fue_alliances";
  /// Completing this tutorial ends the guided first hour.
  static constexpr const char* INITIAL_FUE_LAST_STEP = ARENA2_TUTORIAL;

  // The position in this array is the order, so a new id must be inserted at its place and not
  // just appended. `INITIAL_FUE_LAST_STEP` is the last but one entry, at index 12 of 0 to 13; the
  // alliances tutorial comes after it.
  static constexpr const char* ORDERED_TUTORIAL_IDS[] = {MISSION_1,
                                                         MISSION_2,
                                                         STORE3_TUTORIAL_TRANSITION,
                                                         STORE3_TUTORIAL_INTRO,
                                                         STORE3_TUTORIAL_CHAR1,
                                                         STORE3_TUTORIAL_CHAR2,
                                                         ARENA_TUTORIAL,
                                                         STORE4_TUTORIAL_INTRO,
                                                         COLLECTION_TUTORIAL,
                                                         COLLECTION_TUTORIAL2,
                                                         COLLECTION_TUTORIAL3,
                                                         FREE_CRATE_TUTORIAL,
                                                         ARENA2_TUTORIAL,
                                                         ALLIANCES_TUTORIAL};
};

}  // namespace Vantor
