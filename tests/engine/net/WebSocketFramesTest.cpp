/*
 * Compares the frame writer and reader with fixed bytes, without a network. Written frames must
 * match to the byte; the read ones arrive in two pieces and must come out whole.
 */
#include "engine/net/WebSocketFrames.h"
#include <gtest/gtest.h>

namespace engine {

using namespace std::string_literals;

// The examples of RFC 6455: what any other program says and expects.
TEST(WebSocketFrames, AreThoseOfEverybodyElse)
{
    // Exactly the size of the largest case, so content that just reaches the limit has to pass.
    constexpr size_t LONGEST = 1 << 16;
    // 0x81 is a last part with text. A client also sets the top bit of the length, 0x85 for 5, and
    // adds a mask of four bytes: 'H' is 0x48 ^ 0x37 = 0x7f.
    const std::string fromServer = "\x81\x05Hello"s, fromClient = "\x81\x85\x37\xfa\x21\x3d\x7f\x9f\x4d\x51\x58"s;
    EXPECT_EQ(WebSocketFrames(WebSocketFrames::eEnd::Server, LONGEST).Write(WebSocketFrame::Text, "Hello"), fromServer);
    EXPECT_EQ(AnswerWebSocketKey("dGhlIHNhbXBsZSBub25jZQ=="), "s3pPLMBiTxaQ9kYGzzhZRbK+xOo=");

    const std::string bytes256(256, 'x'), bytes65536(65536, 'y');
    struct Case {
        WebSocketFrames::eEnd reader;
        std::string bytes;
        WebSocketFrame::eKind kind;
        std::string content;
    };
    using enum WebSocketFrames::eEnd;
    // The split "Hel" and "lo" must come out as one text. 0x7e announces a length in two bytes, 01
    // 00 for 256; 0x7f one in eight, for 65536. The suffix s keeps the zero bytes.
    for (const Case& one :
         {Case{Client, fromServer, WebSocketFrame::Text, "Hello"}, Case{Server, fromClient, WebSocketFrame::Text, "Hello"},
          Case{Client, "\x01\x03Hel\x80\x02lo"s, WebSocketFrame::Text, "Hello"},
          Case{Client, "\x89\x05Hello"s, WebSocketFrame::Ping, "Hello"},
          Case{Client, "\x82\x7e\x01\x00"s + bytes256, WebSocketFrame::Binary, bytes256},
          Case{Client, "\x82\x7f\x00\x00\x00\x00\x00\x01\x00\x00"s + bytes65536, WebSocketFrame::Binary, bytes65536}}) {
        WebSocketFrames frames(one.reader, LONGEST);
        frames.Add(std::string_view(one.bytes).substr(0, 1)); // the rest is on its way
        EXPECT_FALSE(frames.Next());
        frames.Add(std::string_view(one.bytes).substr(1));
        const auto frame = frames.Next();
        // Stops the test here, because the next lines look into the frame.
        ASSERT_TRUE(frame);
        EXPECT_EQ(frame->kind, one.kind);
        EXPECT_EQ(frame->content, one.content);
    }
}

}
