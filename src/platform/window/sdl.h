#pragma once

#include <SDL2/SDL.h>

namespace Pellix::inline Platform {

// Every function of SDL that the program uses.
#define PELLIX_SDL_FUNCTIONS(X) \
  X(CreateWindow)               \
  X(DestroyWindow)              \
  X(GL_CreateContext)           \
  X(GL_DeleteContext)           \
  X(GL_GetDrawableSize)         \
  X(GL_SetAttribute)            \
  X(GL_SetSwapInterval)         \
  X(GL_SwapWindow)              \
  X(GetClipboardText)           \
  X(GetCurrentDisplayMode)      \
  X(GetDisplayDPI)              \
  X(GetDisplayUsableBounds)     \
  X(GetError)                   \
  X(GetWindowBordersSize)       \
  X(GetWindowFlags)             \
  X(GetWindowSize)              \
  X(HideWindow)                 \
  X(Init)                       \
  X(IsTextInputActive)          \
  X(OpenURL)                    \
  X(PollEvent)                  \
  X(PumpEvents)                 \
  X(Quit)                       \
  X(SetClipboardText)           \
  X(SetHint)                    \
  X(SetWindowFullscreen)        \
  X(SetWindowMinimumSize)       \
  X(SetWindowSize)              \
  X(StartTextInput)             \
  X(StopTextInput)              \
  X(free)

/// SDL, taken into memory when a window is asked for: servers do without it, and without the 17 ms
/// that it and its libraries add to a start.
struct Sdl {
#define PELLIX_DECLARE(Name) decltype(&SDL_##Name) Name = nullptr;
  PELLIX_SDL_FUNCTIONS(PELLIX_DECLARE)
#undef PELLIX_DECLARE

  /// Throws `DisplayError` where it is not installed.
  static const Sdl& Get();
};

}  // namespace Pellix::inline Platform
