/*
 * Makes both halves of the key exchange, and writes and reads WebSocket frames. Add gathers bytes
 * however they were cut up; Next lets ReadFrame take whole frames off the front and Join put the
 * parts of a message together in m_message. Which end is ours decides whether written frames get a
 * mask and whether received ones must have one.
 */
#include "engine/net/WebSocketFrames.h"
#include "engine/core/Utf8.h"
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>
#include <stdexcept>

namespace engine {

// Of a frame's first two bytes
static constexpr uint8_t IS_LAST = 0x80, RESERVED = 0x70, KIND = 0x0F, IS_CONTROL = 0x08;
static constexpr uint8_t IS_MASKED = 0x80, LENGTH = 0x7F, LENGTH_IN_2_BYTES = 126, LENGTH_IN_8_BYTES = 127;
static constexpr size_t MASK_BYTES = 4, KEY_BYTES = 16;

static std::string RandomBytes(size_t count)
{
    std::string bytes(count, 0);
    if (RAND_bytes(reinterpret_cast<uint8_t*>(bytes.data()), int(count)) != 1) throw std::runtime_error("no random numbers");
    return bytes;
}

static std::string Base64(const uint8_t* bytes, size_t count)
{
    // A digest of 20 bytes needs (20 + 2) / 3 * 4 = 28 characters, a key of 16 bytes 24. The
    // resize cuts the extra one off again.
    std::string text((count + 2) / 3 * 4 + 1, 0); // with the end that the library writes
    text.resize(size_t(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), bytes, int(count))));
    return text;
}

static void Mask(std::string& content, std::string_view mask)
{
    for (size_t i = 0; i < content.size(); ++i) content[i] = char(content[i] ^ mask[i % MASK_BYTES]);
}

// The temporary string lives until Base64 has returned, so the pointer into it holds.
std::string NewWebSocketKey() { return Base64(reinterpret_cast<const uint8_t*>(RandomBytes(KEY_BYTES).data()), KEY_BYTES); }

std::string AnswerWebSocketKey(std::string_view key)
{
    const std::string text = std::string(key) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11"; // as all have agreed
    uint8_t digest[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest);
    return Base64(digest, sizeof digest);
}

std::string WebSocketFrames::Write(WebSocketFrame::eKind kind, std::string_view content) const
{
    const size_t size = content.size();
    // A size of 5 fits into the second byte itself. 300 puts 126 there and then the bytes 01 2C;
    // 70000 puts 127 there and then eight bytes, the highest first.
    const size_t lengthBytes = size < LENGTH_IN_2_BYTES ? 0 : size <= UINT16_MAX ? 2 : 8;
    const size_t length = lengthBytes == 0 ? size : lengthBytes == 2 ? LENGTH_IN_2_BYTES : LENGTH_IN_8_BYTES;
    std::string frame{char(IS_LAST | kind), char(length | (m_isServer ? 0 : IS_MASKED))};
    for (size_t byte = lengthBytes; byte-- > 0;) frame += char(uint64_t(size) >> (8 * byte));
    if (m_isServer) return frame.append(content);
    const std::string mask = RandomBytes(MASK_BYTES);
    std::string masked(content);
    Mask(masked, mask);
    return frame + mask + masked;
}

std::optional<WebSocketFrame> WebSocketFrames::Next()
{
    while (ReadFrame()) {
        // Control frames may come between the parts of a message, so this one is handed out at
        // once and m_message waits for its rest.
        if (m_frame.kind & IS_CONTROL) return std::move(m_frame);
        Join();
        if (m_isLast) return std::exchange(m_message, {});
    }
    return {};
}

// False while some of it is still on its way.
bool WebSocketFrames::ReadFrame()
{
    const auto byte = [this](size_t at) { return uint8_t(m_received[at]); };
    if (m_received.size() < 2) return false;
    const auto kind = WebSocketFrame::eKind(byte(0) & KIND);
    m_isLast = byte(0) & IS_LAST;
    uint64_t length = byte(1) & LENGTH;
    const bool isMasked = byte(1) & IS_MASKED, isControl = kind & IS_CONTROL;
    // Kinds 0 to 2 and 8 to 10 pass; 3 to 7, 11 to 15 and any reserved bit throw.
    if ((byte(0) & RESERVED) || kind > WebSocketFrame::Pong || (kind > WebSocketFrame::Binary && !isControl))
        throw std::runtime_error("a frame of an unknown kind");
    if (isMasked != m_isServer) throw std::runtime_error("a frame from the wrong end"); // only clients mask theirs
    if (isControl && (!m_isLast || length >= LENGTH_IN_2_BYTES)) throw std::runtime_error("a control frame that is too long");

    const size_t lengthBytes = length == LENGTH_IN_8_BYTES ? 8 : length == LENGTH_IN_2_BYTES ? 2 : 0;
    const size_t begin = 2 + lengthBytes + (isMasked ? MASK_BYTES : 0);
    // Nothing leaves m_received until the frame is whole, so the next call starts again at its
    // first byte.
    if (m_received.size() < begin) return false;
    if (lengthBytes) length = 0;
    for (size_t i = 0; i < lengthBytes; ++i) length = length << 8 | byte(2 + i);
    // Judged by the announced length, before the content has arrived. With 10 bytes allowed and 6
    // joined, a part may have 4. What is joined never exceeds the limit, so the subtraction can't
    // wrap.
    if (!isControl && length > m_longestMessage - m_message.content.size()) throw std::runtime_error("a message that is too long");
    if (m_received.size() - begin < length) return false;

    m_frame = {kind, m_received.substr(begin, length)};
    // The mask is the four bytes just before the content and must be used before the erase below.
    if (isMasked) Mask(m_frame.content, std::string_view(m_received).substr(begin - MASK_BYTES, MASK_BYTES));
    m_received.erase(0, begin + length);
    return true;
}

void WebSocketFrames::Join()
{
    // A Rest needs a message that has begun, and a Text or Binary needs that none has.
    if ((m_frame.kind == WebSocketFrame::Rest) != (m_message.kind != WebSocketFrame::Rest))
        throw std::runtime_error("a part of another message");
    if (m_frame.kind != WebSocketFrame::Rest) m_message.kind = m_frame.kind;
    m_message.content += m_frame.content;
    // Checked only when the message is whole, because a letter of several bytes may be split
    // between two parts.
    if (m_isLast && m_message.kind == WebSocketFrame::Text && RepairText(m_message.content) != m_message.content)
        throw std::runtime_error("a text of bytes that are no letters");
}

}
