#include "foundation/codecs/Encryption.h"
#include <gtest/gtest.h>

TEST(Encryption, GivesTheTextBack)
{
    for (const std::string& text : {std::string(), std::string("Grüße, 世界 \n"), std::string(1'000'000, 'x')})
        EXPECT_EQ(Encryption::Decrypt(Encryption::Encrypt(text)), text);
}

// A payload of "hello" whose first byte says another length.
static std::string WithLength(uint8_t length, uint8_t highest = 0)
{
    std::vector<uint8_t> bytes = Encryption::GetBytes(Encryption::Compress("hello"));
    bytes[0] = length;
    bytes[3] = highest;
    return Encryption::GetString(bytes);
}

TEST(Encryption, TrustsTheLengthWithinReason)
{
    EXPECT_EQ(Encryption::Decompress(WithLength(7)), std::string("hello\0\0", 7));
    EXPECT_EQ(Encryption::Decompress(WithLength(3)), "hel");
    EXPECT_EQ(Encryption::Decompress(WithLength(0)), "");
    EXPECT_THROW(Encryption::Decompress(WithLength(5, 0x70)), std::runtime_error) << "2 GB out of 13 bytes";
}

TEST(Encryption, RefusesWhatIsNoPayload)
{
    const std::string whole = Encryption::Compress("a text that is long enough to be cut in the middle");
    for (const std::string& wrong : {std::string(), std::string("AAA"), std::string("not base64!"), std::string("AAAAAAAA"),
                                     whole.substr(0, 24), "=" + whole.substr(1)})
        EXPECT_THROW(Encryption::Decompress(wrong), std::runtime_error) << wrong;
}
