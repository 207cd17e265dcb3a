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

/// SDL, loaded when a window is first opened: servers don't need it, and it would add 17 ms to
/// their start.
struct Sdl {
#define PELLIX_DECLARE(Name) decltype(&SDL_##Name) Name = nullptr;
  PELLIX_SDL_FUNCTIONS(PELLIX_DECLARE)
#undef PELLIX_DECLARE

  /// Throws `DisplayError` if SDL is missing or too old.
  static const Sdl& Get();
};

}  // namespace Pellix::inline Platform
