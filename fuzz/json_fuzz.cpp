#include <cstdio>
#include <cstdlib>

#include "backend/json/json_reader.h"
#include "backend/json/json_value.h"
#include "fuzz.h"

/// What has been read is written so that it reads the same again.
void Pellix::Fuzz(ByteView input) {
  using namespace Corvane::Tarvo;
  std::string written;
  try {
    written = JsonGenerator::Generate(JsonParser::Parse(AsText(input)));
  } catch (const JsonDeserializationException&) {
    return;
  }
  const std::string again = JsonGenerator::Generate(JsonParser::Parse(written));
  if (again == written) return;
  std::fprintf(stderr, "first: %s\nthen: %s\n", written.c_str(), again.c_str());
  std::abort();
}
