#include "index/media_provider.h"
#include "kest_index.h"
#include "tests/core/temporary_folder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <sodium.h>
#include <sys/stat.h>
#include <taglib/fileref.h>
#include <taglib/tpropertymap.h>
#include <vector>

using kest::index::MediaProvider;

namespace {

std::string with_size(std::string text, std::size_t size)
{
    for (int shift = 21; shift >= 0; shift -= 7)
        text += static_cast<char>(size >> shift & 0x7f);
    return text;
}

std::string user_text_frame(const std::string &name, const std::string &value)
{
    const std::string body = '\3' + name + '\0' + value;
    return with_size("TXXX", body.size()) + std::string(2, '\0') + body;
}

std::string id3_tag(const std::string &frames)
{
    return with_size({'I', 'D', '3', 4, 0, 0}, frames.size()) + frames;
}

} // namespace

TEST(ProviderOfFile, ReadsTheCodeInAnId3Tag)
{
    const std::string sc = user_text_frame("KARAOKE_PROVIDER", " sc ");
    const struct
    {
        const char *name;
        std::string bytes;
        int result;
        const char *code;
    } cases[] = {
        {"one.mp3", id3_tag(sc) + "audio", 1, "SC"},
        {"any.name", id3_tag(user_text_frame("other", "x") + sc), 1, "SC"},
        {"two.mp3", id3_tag(sc + sc), -1, ""},
        {"long.mp3", id3_tag(user_text_frame("KARAOKE_PROVIDER", "ABCD")), -1, ""},
        {"other.mp3", id3_tag(user_text_frame("karaoke_provider", "SC")), 0, ""},
        {"cut.mp3", id3_tag(sc).substr(0, 20), 0, ""},
        {"small.mp3", "ID3\4\0\0\0\0\0", 0, ""},
        {"none.mp3", "no tag at all", 0, ""},
    };
    const TemporaryFolder folder;
    for (const auto &c : cases) {
        folder.write(c.name, c.bytes);
        char code[4] = "???";
        EXPECT_EQ(kest_index_provider_of((folder / c.name).c_str(), code, sizeof code), c.result) << c.name;
        EXPECT_STREQ(code, c.code) << c.name;
    }
}

TEST(ProviderOfFile, ReadsTheCodeInEveryContainer)
{
    const TemporaryFolder folder;
    for (const char *name : {"a.m4a", "b.MP4", "c.flac", "d.ogg", "e.mp3"}) {
        const std::string path = folder / name;
        const std::string command = "ffmpeg -loglevel error -f lavfi -i sine=duration=0.1 '" + path + "'";
        ASSERT_EQ(std::system(command.c_str()), 0) << command;
        char code[4] = "???";
        EXPECT_EQ(kest_index_provider_of(path.c_str(), code, sizeof code), 0) << name;

        TagLib::FileRef file(path.c_str(), false);
        TagLib::PropertyMap properties = file.file()->properties();
        properties.replace("KARAOKE_PROVIDER", TagLib::String("zm"));
        file.file()->setProperties(properties);
        ASSERT_TRUE(file.save()) << name;
        EXPECT_EQ(kest_index_provider_of(path.c_str(), code, sizeof code), 1) << name;
        EXPECT_STREQ(code, "ZM") << name;
    }
}

TEST(ProviderOfFile, LeavesWhatItCannotReadAlone)
{
    const TemporaryFolder folder;
    ASSERT_EQ(mkfifo((folder / "pipe.mp3").c_str(), 0600), 0);
    char code[4] = "???";
    EXPECT_EQ(kest_index_provider_of((folder / "pipe.mp3").c_str(), code, sizeof code), 0);
    EXPECT_EQ(kest_index_provider_of((folder / "missing.mp3").c_str(), code, sizeof code), 0);
    EXPECT_EQ(kest_index_provider_of(folder.text().c_str(), code, sizeof code), 0);
    code[0] = '?';
    EXPECT_EQ(kest_index_provider_of(nullptr, code, sizeof code), -1);
    EXPECT_EQ(code[0], '\0');
    code[0] = '?';
    EXPECT_EQ(kest_index_provider_of("a.mp3", code, 3), -1);
    EXPECT_EQ(code[0], '?');
    EXPECT_EQ(kest_index_provider_of("a.mp3", nullptr, 4), -1);
}

TEST(ProviderOfFile, UnderstandsTheReportOfEveryStyle)
{
    const auto report = [](const std::string &style, const std::string &custom) {
        return R"({"ok": true, "customNameStyle": )" + style + R"(, "custom": [)" + custom + "]}";
    };
    const std::string exact = R"({"key": "KARAOKE_PROVIDER", "values": ["zm"]})";
    const std::string lower = R"({"key": "karaoke_provider", "values": ["zm"]})";
    const std::string freeform = R"({"key": "----:com.apple.iTunes:KARAOKE_PROVIDER", "values": ["zm"]})";
    const MediaProvider none, unusable{true, ""}, zm{true, "ZM"};
    const struct
    {
        std::string json;
        MediaProvider provider;
    } cases[] = {
        {report("\"mp4\"", freeform), zm},
        {report("\"mp4\"", exact), zm},
        {report("\"mp4\"", lower), none},
        {report("\"id3\"", lower), none},
        {report("\"caf\"", exact), zm},
        {report("\"vorbis\"", lower), zm},
        {report("null", R"({"key": "TITLE", "values": ["x"]},)" + lower), zm},
        {report("\"mp4\"", exact + "," + freeform), unusable},
        {report("null", R"({"key": "KARAOKE_PROVIDER", "values": ["a", "b"]})"), unusable},
        {report("null", R"({"key": "KARAOKE_PROVIDER", "values": []})"), unusable},
        {report("null", R"({"key": "KARAOKE_PROVIDER", "values": [1]})"), unusable},
        {report("null", R"({"key": "KARAOKE_PROVIDER", "values": ["four"]})"), unusable},
        {report("null", R"({"key": "KARAOKE_PROVIDER", "values": "zm"})"), none},
        {report("null", "1, null"), none},
        {R"({"ok": false, "custom": [)" + exact + "]}", none},
        {R"({"ok": true, "custom": {}})", none},
        {report("null", exact) + "x", none},
        {"", none},
    };
    for (const auto &c : cases)
        EXPECT_EQ(kest::index::provider_in_report(c.json), c.provider) << c.json;
}

TEST(IndexServices, WriteGcf)
{
    const auto encode = [](const std::string &document, std::size_t length) {
        std::string text;
        const auto keep = [](const char *bytes, std::size_t size, void *user) {
            static_cast<std::string *>(user)->assign(bytes, size);
        };
        const bool done = kest_index_encode_gcf(document.c_str(), length, keep, &text);
        EXPECT_EQ(done, !text.empty());
        return text;
    };
    const std::string json = R"({"songs": [{"title": "River", "plays": 3}]})";
    const std::string gcf = encode(json, json.size());
    EXPECT_TRUE(gcf.starts_with("GCF profile=generic")) << gcf;
    EXPECT_EQ(encode(gcf, gcf.size()), gcf);
    EXPECT_EQ(encode("GCF profile=generic session=1\n", 30), "");
    EXPECT_EQ(encode("{", 1), "");
    EXPECT_EQ(encode(json, 0), "");
    EXPECT_EQ(encode(json, 67'108'865), "") << "must not read the document";
    EXPECT_FALSE(kest_index_encode_gcf("{}", 2, nullptr, nullptr));
}

TEST(IndexServices, VerifySignatures)
{
    ASSERT_GE(sodium_init(), 0);
    std::vector<std::uint8_t> key(crypto_sign_PUBLICKEYBYTES), secret(crypto_sign_SECRETKEYBYTES),
        signature(crypto_sign_BYTES), message(262'145, 'm');
    crypto_sign_keypair(key.data(), secret.data());
    crypto_sign_detached(signature.data(), nullptr, message.data(), 262'144, secret.data());
    const auto verify = [&](std::size_t length) {
        return kest_index_verify_ed25519(key.data(), signature.data(), message.data(), length);
    };
    EXPECT_TRUE(verify(262'144));
    for (auto *bytes : {&key, &signature, &message}) {
        bytes->front() ^= 1;
        EXPECT_FALSE(verify(262'144));
        bytes->front() ^= 1;
    }
    crypto_sign_detached(signature.data(), nullptr, message.data(), 262'145, secret.data());
    EXPECT_FALSE(verify(262'145));
    crypto_sign_detached(signature.data(), nullptr, message.data(), 0, secret.data());
    EXPECT_TRUE(verify(0));
    EXPECT_FALSE(kest_index_verify_ed25519(key.data(), signature.data(), nullptr, 0));
}
