package com.quorvel.mirelund.secrethash;

import java.nio.charset.StandardCharsets;
import java.security.MessageDigest;
import java.security.NoSuchAlgorithmException;

/** SHA-256 of "salt:secret", and in every further round of "salt:" and the last digest in hexadecimal. */
final class SecretHash {
  private static final byte[] DIGITS = "0123456789abcdef".getBytes(StandardCharsets.US_ASCII);

  private SecretHash() {}

  static String hash(String salt, String secret, int rounds) throws NoSuchAlgorithmException {
    MessageDigest sha256 = MessageDigest.getInstance("SHA-256");
    byte[] prefix = (salt + ":").getBytes(StandardCharsets.UTF_8);
    byte[] text = secret.getBytes(StandardCharsets.UTF_8);
    for (int round = 0; round < rounds; round++) {
      sha256.update(prefix);
      text = hex(sha256.digest(text));
    }
    return new String(text, StandardCharsets.US_ASCII);
  }

  private static byte[] hex(byte[] bytes) {
    byte[] text = new byte[bytes.length * 2];
    for (int index = 0; index < bytes.length; index++) {
      text[2 * index] = DIGITS[(bytes[index] >> 4) & 15];
      text[2 * index + 1] = DIGITS[bytes[index] & 15];
    }
    return text;
  }
}
