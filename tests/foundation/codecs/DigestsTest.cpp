#include "foundation/codecs/BaseEncoder.h"
#include "foundation/codecs/FNV1a_32.h"
#include "foundation/codecs/hmac.h"
#include <gtest/gtest.h>

namespace ZT {

// The values are those of the published definitions.
TEST(Digests, Signatures)
{
    const std::string fox = "The quick brown fox jumps over the lazy dog";
    EXPECT_EQ(hmac::MD5("", ""), "74e6f7298a9c2d168935f58c001bad88");
    EXPECT_EQ(hmac::MD5("key", fox), "80070713463e7749b90c2dc24911e275");
    EXPECT_EQ(hmac::MD5("kéy€", "😀"), hmac::MD5("k?y?", "?"));
    EXPECT_EQ(hmac::SHA1("key", fox), "3nybhbi3iqa8ino29wqQcBydtNk=");
    EXPECT_EQ(hmac::SHA256("key", fox, false), "f7bc83f430538424b13298e6aa6fb143ef4d59a14946175997479dbc2d1a3cd8");
    EXPECT_EQ(hmac::SHA256("key", fox, true), "97yD9DBThCSxMpjmqm+xQ+9NWaFJRhdZl0edvC0aPNg=");
    EXPECT_EQ(hmac::SHA256(std::string(131, '\xAA'), "Test Using Larger Than Block-Size Key - Hash Key First", false),
              "60e431591ee0b67f0d8a26aacbf5b77f8e0bc6213728c5140546040f0ee37f54");
}

TEST(Digests, Hashes)
{
    EXPECT_EQ(FNV1a_32::GetHash(""), 2166136261u);
    EXPECT_EQ(FNV1a_32::GetHash("foobar"), 0xBF9CF968u);
}

TEST(BaseEncoder, Base36)
{
    const std::pair<int32_t, const char*> cases[] = {{0, ""}, {35, "Z"}, {36, "10"}, {1295, "ZZ"}, {INT32_MAX, "ZIK0ZJ"}};
    for (const auto& [number, text] : cases) {
        EXPECT_EQ(BaseEncoder::B36Encode(number), text);
        EXPECT_EQ(BaseEncoder::B36Decode(text), number);
    }
    EXPECT_EQ(BaseEncoder::B36Encode(-1), "");
    EXPECT_EQ(BaseEncoder::B36Decode("zz"), 1295);
    EXPECT_THROW(BaseEncoder::B36Decode("a-b"), std::invalid_argument);
}

}
