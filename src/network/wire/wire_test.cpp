/*
 * Checks the wire format in both directions: exact bytes for packed numbers and for a whole
 * message, a round trip through writer and reader, and exceptions for data that ends too early.
 * The expected bytes are written out, so a change made to writer and reader alike still fails
 * here.
 */
#include <gtest/gtest.h>

#include "network/replication/network_utils.h"
#include "network/wire/network_message.h"
#include "network/wire/network_reader.h"
#include "network/wire/network_writer.h"

namespace Vantor {

using Bytes = std::vector<uint8_t>;

// Copies the bytes, since the writer's span is only valid until its next write.
static Bytes GetBytes(const NetworkWriter& writer) {
  return {writer.GetBytes().begin(), writer.GetBytes().end()};
}

TEST(NetworkWriter, PacksSmallNumbersIntoFewBytes) {
  struct Case {
    uint64_t value;
    Bytes bytes;
  };
  // The values lie on both sides of the points where the encoding gets longer, such as 240 and
  // 241, or 67823 and 67824.
  for (const Case& c : {
           Case{240, {0xF0}},
           Case{241, {0xF1, 0x01}},
           Case{2287, {0xF8, 0xFF}},
           Case{2288, {0xF9, 0x00, 0x00}},
           Case{67823, {0xF9, 0xFF, 0xFF}},
           Case{67824, {0xFA, 0xF0, 0x08, 0x01}},
           Case{16777216, {0xFB, 0x00, 0x00, 0x00, 0x01}},
           Case{0xFFFFFFFF, {0xFB, 0xFF, 0xFF, 0xFF, 0xFF}},
           Case{uint64_t{1} << 32, {0xFC, 0x00, 0x00, 0x00, 0x00, 0x01}},
       }) {
    NetworkWriter writer;
    writer.WritePackedUInt64(c.value);
    EXPECT_EQ(GetBytes(writer), c.bytes);
    EXPECT_EQ(NetworkReader(writer.GetBytes()).ReadPackedUInt64(), c.value);
  }
}

TEST(NetworkWriter, WritesMessagesInTheFormatOfTheProtocol) {
  NetworkWriter writer;
  writer.StartMessage(MsgType::Command);
  writer.WritePackedUInt32(static_cast<uint32_t>(NetworkUtils::GetStringHash("ABILITY_COMMAND")));
  writer.Write(InstanceId{5});
  writer.Write(PackedUInt32(3));
  writer.FinishMessage();
  // The body has 7 bytes: five for the packed hash (0xFB, then 0x6D361DED with its lowest byte
  // first), one for the id and one for the number 3. The type 5 is `Command`.
  EXPECT_EQ(GetBytes(writer),
            (Bytes{0x07, 0x00, 0x05, 0x00, 0xFB, 0xED, 0x1D, 0x36, 0x6D, 0x05, 0x03}));
  EXPECT_EQ(NetworkUtils::GetStringHash("LOOK_COMMAND"), -1642926847);
  EXPECT_EQ(NetworkUtils::GetStringHash(""), 0);
}

TEST(NetworkReader, ReadsBackWhatWasWritten) {
  const uint8_t payload[] = {1, 2, 3};
  NetworkWriter writer;
  // The id 300 is above 240, so it takes two packed bytes, 0xF1 and 0x3C.
  writer.Write(Messages::ObjectSpawnMessage{{300}, {1, 7}, {1, 2, 3}, {0, 1, 0, 0}, payload});
  writer.Write(std::string("hero"));
  writer.Write(std::vector<Vector3>{{4, 5, 6}});
  NetworkReader reader(writer.GetBytes());
  // `Payload` points into the writer's buffer, so the writer must not change until the comparison
  // below.
  const auto spawn = reader.Read<Messages::ObjectSpawnMessage>();
  EXPECT_EQ(spawn.NetId.Value, 300);
  EXPECT_EQ(spawn.AssetId, (NetworkHash{1, 7}));
  EXPECT_EQ(spawn.Position.Z, 3);
  EXPECT_EQ(spawn.Rotation.Y, 1);
  EXPECT_TRUE(std::ranges::equal(spawn.Payload, payload));
  EXPECT_EQ(reader.Read<std::string>(), "hero");
  EXPECT_EQ(reader.Read<std::vector<Vector3>>().at(0).Y, 5);
  EXPECT_TRUE(reader.IsAtEnd());
}

TEST(NetworkReader, FailsWhenReadingBeyondTheEnd) {
  // The count is 0x7FFFFFFF but one byte follows, so `CheckCount` throws before the vector is
  // resized.
  const Bytes list = {0xFF, 0xFF, 0xFF, 0x7F, 1};
  EXPECT_THROW(NetworkReader(list).Read<std::vector<Vector3>>(), MalformedPacketException);
  const Bytes text = {5, 0, 'a'};
  EXPECT_THROW(NetworkReader(text).Read<std::string>(), MalformedPacketException);
  // 0xFA announces three bytes, but only one follows.
  EXPECT_THROW(NetworkReader(Bytes{0xFA, 1}).ReadPackedUInt32(), MalformedPacketException);
}

}  // namespace Vantor
