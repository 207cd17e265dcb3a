#include "platform/window/sdl.h"

#include <dlfcn.h>

#include "platform/window/display.h"

namespace Pellix::inline Platform {

static Sdl Load() {
  void* library = dlopen("libSDL2-2.0.so.0", RTLD_NOW);
  if (!library) throw DisplayError("SDL 2 is not installed");
  Sdl sdl;
  const auto find = [&](auto& function, const char* name) {
    function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(dlsym(library, name));
    if (!function) throw DisplayError(std::string("SDL 2 is too old: it has no ") + name);
  };
#define PELLIX_FIND(Name) find(sdl.Name, "SDL_" #Name);
  PELLIX_SDL_FUNCTIONS(PELLIX_FIND)
#undef PELLIX_FIND
  return sdl;
}

const Sdl& Sdl::Get() {
  static const Sdl sdl = Load();
  return sdl;
}

}  // namespace Pellix::inline Platform
