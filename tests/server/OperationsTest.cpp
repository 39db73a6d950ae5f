// The server knows every operation that the client can send. These are found in the client's sources, so that screens
// which no journey reaches count, too.
#include "engine/io/Files.h"
#include "game/net/wire/OperationCode.h"
#include "server/Operation.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <regex>

using Tolvan::W5::Common::OperationCode;

namespace {

constexpr const char* Builders = "ProtocolGame_SendRequest.cpp";

std::map<std::string, std::string> ClientSources() { // by the names of their files
    std::map<std::string, std::string> sources;
    for (const char* folder : {SOURCE_DIR "/game", SOURCE_DIR "/app"})
        for (auto& file : std::filesystem::recursive_directory_iterator(folder))
            if (std::string text; file.is_regular_file() && engine::ReadFile(file.path(), text))
                sources[file.path().filename()] += text;
    return sources;
}

std::vector<std::smatch> Matches(const std::string& text, const char* pattern) {
    const std::regex expression(pattern);
    return {std::sregex_iterator(text.begin(), text.end(), expression), std::sregex_iterator()};
}

// The operation of each builder: a line of the list, or a method that names its code.
std::map<std::string, std::string> OperationsByBuilder(const std::string& source) {
    std::map<std::string, std::string> operations;
    for (const char* form :
         {R"(\nREQUEST\((\w+), (\w+),)", R"(\nPtr<Request> Builder::(\w+)\([^}]*?OperationCode::(\w+))"})
        for (auto& match : Matches(source, form)) operations[match[1]] = match[2];
    return operations;
}

// Whether it is called, or its address is taken. Enumerators of the same name are neither.
bool Uses(const std::string& source, const std::string& builder) {
    const std::string name = "::" + builder;
    for (size_t at = source.find(name); at != source.npos; at = source.find(name, at + 1)) {
        const char next = source[at + name.size()];
        const char before = source[source.find_last_of(" &(<{\n", at)];
        if (next == '(' || (before == '&' && !std::isalnum(next))) return true;
    }
    return false;
}

TEST(Operations, OnlyThoseThatNothingSendsAreUnsupported) {
    auto sources = ClientSources();
    const auto builders = OperationsByBuilder(sources.extract(Builders).mapped());
    ASSERT_GE(builders.size(), 82u);

    std::map<std::string, std::string> sent; // operations, and a file that sends each
    for (auto& [file, source] : sources) {
        for (auto& [builder, operation] : builders)
            if (Uses(source, builder)) sent[operation] = file;
        if (source.find("->RequestOp(") != source.npos) // it makes requests itself
            for (auto& match : Matches(source, R"(OperationCode::(\w+))")) sent[match[1]] = file;
    }
    sent.erase("AreYouReady"); // the loader of screens says "no request" with it
    for (const char* known : {"Login", "CloseBattle", "SaveStepId", "GetExam"})
        EXPECT_TRUE(sent.contains(known)) << known;

    for (auto& [operation, file] : sent)
        EXPECT_TRUE(server::FindOperation(engine::ValueOfName<OperationCode>(operation).value()))
            << file << " sends " << operation << ", which the server doesn't know";
}

} // namespace
